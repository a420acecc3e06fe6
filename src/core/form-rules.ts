import { readIdCard } from './id-card'

/** How a server describes a field of a form that it puts together. */
export interface FormField {
  title: string
  /** Names of checks, joined by ";". */
  rule?: string
  type?: string
  /** The least and the greatest number of choices or files, which the value holds joined by ",". */
  minimum?: number
  maximum?: number
}

/** A rule as Vant's forms take it. */
export interface FormRule {
  validator: (value: string) => boolean
  message: string
  trigger: ('onChange' | 'onBlur')[]
  /** A field that need not be filled in may stay empty. */
  validateEmpty?: false
}

/** A mobile number as the city's servers take it. */
export const mobileNumberRule = /^1(3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/

/**
 * What is typed or pasted as such a number: address books write it with blanks, dashes and the country's code, and
 * some keyboards with wide figures. Others, of a landline or from abroad, may be longer: cut, they would be somebody
 * else's.
 */
export const toMobileNumber = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/\D/g, '')
    .replace(/^(00)?86(?=1)/, '')
    .replace(/^(1\d{10})\d+/, '$1')

/** An e-mail address as people have them; whether anybody reads what is sent there, only a code can tell. */
export const emailRule = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/

/** What is typed or pasted as the number of a card or passport: keyboards and other apps put blanks into it. */
export const toCardNumber = (text: string) => text.normalize('NFKC').replace(/\s/g, '').slice(0, 18)

/** Many names have a dot between their parts, for which keyboards offer signs that only look like it. */
export const toPersonName = (text: string) =>
  text.replace(/(\p{Unified_Ideograph}) ?[·•‧∙⋅・･．.] ?(?=\p{Unified_Ideograph})/gu, '$1·')

const PATTERNS: Partial<Record<string, [pattern: Pick<RegExp, 'test'>, message: string]>> = {
  digits: [/^\d+$/, '请填写数字'],
  letters: [/^[a-z]+$/i, '请填写字母'],
  date: [/^\d{4}([-/])(0?[1-9]|1[0-2])\1(0?[1-9]|[12]\d|3[01])$/, '请填写正确日期格式'],
  time: [/^([01]\d|2[0-3])(:[0-5]\d){2}$/, '请填写正确时间格式'],
  email: [emailRule, '请填写正确邮箱'],
  url: [/^(https?:\/\/)?[\w-]+(\.[\w-]+)+(:\d+)?([/?#]\S*)?$/i, '请填写正确网址'],
  qq: [/^[1-9]\d{4,10}$/, '请填写正确QQ号码'],
  IDcard: [{ test: number => !!readIdCard(number) }, '请填写正确身份证件号'],
  tel: [/^(\d{3}-\d{8}|\d{4}-\d{7,8})$/, '请填写正确电话号码'],
  mobile: [mobileNumberRule, '请填写正确手机号码'],
  zipcode: [/^(0[1-7]|1[0-356]|2[0-7]|3[0-6]|4[0-7]|5[1-7]|6[1-7]|7[0-5]|8[013-6])\d{4}$/, '请填写正确邮编'],
  chinese: [/^\p{Unified_Ideograph}+([·•‧∙⋅・･．.]\p{Unified_Ideograph}+)*$/u, '请填写中文'],
  username: [/^\w{3,12}$/, '请填写3-12位数字、字母、下划线'],
  password: [/^[A-Za-z\d!@#$%^&*?]{6,16}$/, '请填写6-16位字符，不能包含空格'],
}

/** Turns the description of a field into the rules of its form control. */
export function getRules({ rule = '', title, type = '', minimum = 0, maximum = 0 }: FormField): FormRule[] {
  const rules = rule.split(';').flatMap(part => {
    const name = part.trim()
    if (name === 'required') return [when(isFilled, title + '不能为空')]
    const [pattern, message] = PATTERNS[name] ?? []
    return pattern && message ? [{ ...when(value => pattern.test(value), message), validateEmpty: false as const }] : []
  })
  if (type === 'checkbox' && minimum > 0)
    rules.push(when(value => choices(value) >= minimum, `最少必须选择${minimum}项`))
  if (['checkbox', 'selects', 'images', 'files'].includes(type) && maximum > 0)
    rules.push(when(value => choices(value) <= maximum, `最多只能选择${maximum}项`))
  return rules
}

const when = (validator: FormRule['validator'], message: string): FormRule => ({
  validator,
  message,
  trigger: ['onChange', 'onBlur'],
})

/** Markup without a word in it is as good as nothing. */
const isFilled = (value: string) => /\S/.test(value.replace(/<[^>]*>/g, ''))

const choices = (value: string) => (value ? value.split(',').length : 0)

/**
 * What must hold of a field. A text alone is said while the field is empty; otherwise a pattern or a test comes with
 * what is said when it fails, or a function answers that itself.
 */
export type Rule<Value, Values> =
  | string
  | readonly [test: RegExp | ((value: Value, values: Values) => boolean), message: string]
  | ((value: Value) => string | undefined)

/** A form's rules, in the order in which it asks. */
export type FormRules<Values> = { readonly [Field in keyof Values]?: Rule<Values[Field], Values> }

/** What is wrong with a field, if anything is. */
export function faultOf<Values, Field extends keyof Values>(
  values: Values,
  rules: FormRules<Values>,
  field: Field,
): string | undefined {
  const rule: Rule<Values[Field], Values> | undefined = rules[field]
  const value = values[field]
  if (rule === undefined) return undefined
  if (typeof rule === 'string') return isGiven(value) ? undefined : rule
  if (typeof rule === 'function') return rule(value)
  const [test, message] = rule
  return (test instanceof RegExp ? test.test(String(value)) : test(value, values)) ? undefined : message
}

/** What a form says first. It may know of faults beside those against its rules. */
export function firstFault<Values>(
  values: Values,
  rules: FormRules<Values>,
  fault = (field: keyof Values) => faultOf(values, rules, field),
) {
  for (const field in rules) {
    const message = fault(field)
    if (message) return { field, message }
  }
  return undefined
}

/** The rule of a field that a server describes. */
export const ruleOf = (field: FormField) => (value: string) =>
  getRules(field).find(({ validator, validateEmpty }) => (value || validateEmpty !== false) && !validator(value))
    ?.message

/** Blanks are nothing, and so are a zero and an empty list; a code may be all zeros. */
const isGiven = (value: unknown) => (Array.isArray(value) ? value.length > 0 : !/^\s*0?$/.test(String(value || '')))
