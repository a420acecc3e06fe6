import { parseIdNumber } from './id-card'

/** A form field as the servers describe it, for forms that they define. */
export interface FormField {
  title: string
  /** Names of checks, joined by ";". */
  rule?: string
  type?: string
  /** Least number of choices. In the value, they are joined by ",". */
  minimum?: number
  /** Greatest number of choices or files. In the value, they are joined by ",". */
  maximum?: number
}

/** A validation rule in the format that Vant's form fields expect. */
export interface FormRule {
  validator: (value: string) => boolean
  message: string
  trigger: ('onChange' | 'onBlur')[]
  /** Set if the rule doesn't apply to an empty field. */
  validateEmpty?: false
}

/** Pattern of the mobile numbers that the city's servers accept. */
export const mobileNumberRule = /^1(3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/

/**
 * Cleans up a typed or pasted mobile number. Address books write it with blanks, dashes and the country code, and some
 * keyboards with full-width digits. Surplus digits are cut off, but not from landline or foreign numbers: shortened,
 * these would be somebody else's.
 */
export const toMobileNumber = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/\D/g, '')
    .replace(/^(00)?86(?=1)/, '')
    .replace(/^(1\d{10})\d+/, '$1')

/** Pattern of an e-mail address. Whether the address exists can only be checked by sending a code to it. */
export const emailRule = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/

/** Cleans up a typed or pasted number of an identity card or passport: keyboards and other apps put blanks into it. */
export const toCardNumber = (text: string) => text.normalize('NFKC').replace(/\s/g, '').slice(0, 18)

/** Corrects the dot between the parts of a name: keyboards offer characters that only look like it. */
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
  IDcard: [{ test: number => !!parseIdNumber(number) }, '请填写正确身份证件号'],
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
    if (name === 'required') return [ruleWith(isFilled, title + '不能为空')]
    const [pattern, message] = PATTERNS[name] ?? []
    return pattern && message
      ? [{ ...ruleWith(value => pattern.test(value), message), validateEmpty: false as const }]
      : []
  })
  if (type === 'checkbox' && minimum > 0)
    rules.push(ruleWith(value => countChoices(value) >= minimum, `最少必须选择${minimum}项`))
  if (['checkbox', 'selects', 'images', 'files'].includes(type) && maximum > 0)
    rules.push(ruleWith(value => countChoices(value) <= maximum, `最多只能选择${maximum}项`))
  return rules
}

const ruleWith = (validator: FormRule['validator'], message: string): FormRule => ({
  validator,
  message,
  trigger: ['onChange', 'onBlur'],
})

/** Whether a text or markup contains any visible text. */
const isFilled = (value: string) => /\S/.test(value.replace(/<[^>]*>/g, ''))

const countChoices = (value: string) => (value ? value.split(',').length : 0)

/**
 * A rule for a field. A text is the message for an empty field. A pair is a pattern or test, and the message for a
 * value that fails it. A function returns the message itself.
 */
export type Rule<Value, Values> =
  | string
  | readonly [test: RegExp | ((value: Value, values: Values) => boolean), message: string]
  | ((value: Value) => string | undefined)

/** The rules of a form, in the order of its fields. */
export type FormRules<Values> = { readonly [Field in keyof Values]?: Rule<Values[Field], Values> }

/** Returns the message about a field with an invalid value; undefined if the value is valid. */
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

/**
 * Returns the first field with a fault, and its message. Callers can pass a `fault` function that checks more than the
 * rules.
 */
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

/** Returns the rule for a form field that the servers describe. */
export const ruleOf = (field: FormField) => (value: string) =>
  getRules(field).find(({ validator, validateEmpty }) => (value || validateEmpty !== false) && !validator(value))
    ?.message

/**
 * Whether a field has a value. Blanks, a single 0 and an empty list count as no value. "000" is a value, as a code may
 * be all zeros.
 */
const isGiven = (value: unknown) => (Array.isArray(value) ? value.length > 0 : !/^\s*0?$/.test(String(value || '')))
