import { expect, test } from 'vitest'
import { faultOf, firstFault, getRules, ruleOf, toCardNumber, toMobileNumber, type FormField } from './form-rules'

/** The message under the field; undefined if the value passes. */
const complaint = (field: Omit<FormField, 'title'>, value: string) =>
  getRules({ title: '姓名', ...field }).find(({ validator }) => !validator(value))?.message

test.each([
  ['required', ['李'], ['', '  ', '<p> <br/></p>']],
  ['time', ['23:59:59', '08:30:00'], ['24:00:00', '8:30:00', '08:30']],
  ['date', ['2026-05-01', '2026/5/1'], ['2026-13-01', '2026-05']],
  [
    'email',
    ['li_wei@163.com', 'a-b+run@mail-1.example.com.cn', '青禾1@example.com'],
    ['a@b', 'a b@example.com', '@example.com', 'a@b@c.cn', 'a@b..cn'],
  ],
  ['url', ['https://example.com/a?b=1', 'www.example.com'], ['example', 'a b.com']],
  ['qq', ['10000'], ['01234', '123456789012']],
  ['IDcard', ['11010519491231002X'], ['11010519491331002X', '110105194912310']],
  ['tel', ['010-12345678', '0571-1234567'], ['12345678', '010-1234567']],
  ['mobile', ['13800138000', '19912345678'], ['15400138000', '19400138000', '138001380001']],
  ['zipcode', ['100000', '860000'], ['140000', '090000', '10000']],
  ['chinese', ['许青禾', '㐀𠀀', '阿依古丽·买买提', '阿卜杜拉•热合曼'], ['许Q禾', '许 青', '许·', '·青']],
  ['username', ['run_2026'], ['ab', 'a-bc']],
  ['password', ['abc123', 'a!@#$%^&*?'], ['abc 123', 'abc12', 'a~bcdef', 'a'.repeat(17)]],
])('the rule "%s" accepts valid values and rejects others', (rule, good, bad) => {
  for (const value of good) expect(complaint({ rule }, value), value).toBeUndefined()
  for (const value of bad) expect(complaint({ rule }, value), value).toBeTruthy()
})

test.each(['+86 138 0013 8000', '0086-13800138000', '138-0013-8000', '138001380001', '１３８００１３８０００'])(
  'reads "%s" as the mobile number 13800138000',
  text => {
    expect(toMobileNumber(text)).toBe('13800138000')
  },
)

test.each([
  ['0571-88887777', '057188887777'],
  ['+886 912 345 678', '886912345678'],
])("doesn't cut the landline or foreign number %s to the 11 digits of a mobile number", (text, number) => {
  expect(toMobileNumber(text)).toBe(number)
})

test.each(['110105 19491231 002X', '11010519491231002X ', '１１０１０５１９４９１２３１００２Ｘ'])(
  'reads "%s" as the identity card number 11010519491231002X',
  text => {
    expect(toCardNumber(text)).toBe('11010519491231002X')
  },
)

test('returns the message of the first rule that a value breaks', () => {
  expect(complaint({ rule: 'required; mobile;unheard' }, '')).toBe('姓名不能为空')
  expect(complaint({ rule: 'required; mobile;unheard' }, '12')).toBe('请填写正确手机号码')
})

test('rejects a form field with too few ticked checkboxes or too many pictures', () => {
  expect(complaint({ type: 'checkbox', minimum: 2 }, '')).toBe('最少必须选择2项')
  expect(complaint({ type: 'checkbox', minimum: 2 }, '跑步')).toBe('最少必须选择2项')
  expect(complaint({ type: 'checkbox', minimum: 2 }, '跑步,骑行')).toBeUndefined()
  expect(complaint({ type: 'selects', minimum: 2 }, '')).toBeUndefined()
  expect(complaint({ type: 'images', maximum: 3 }, 'a,b,c,d')).toBe('最多只能选择3项')
  expect(complaint({ type: 'images', maximum: 3 }, '')).toBeUndefined()
})

test('reports the first invalid field of a form, in the order of its rules', () => {
  const entry = { name: ' ', way: 'mail', mail: '', photos: [] as string[], site: '' }
  const rules = {
    name: '请填写姓名',
    mail: [(mail: string, { way }: typeof entry) => way !== 'mail' || !!mail, '请填写邮箱'],
    photos: '请上传照片',
    site: ruleOf({ title: '网址', rule: 'url' }),
  } as const
  expect(firstFault(entry, rules)).toEqual({ field: 'name', message: '请填写姓名' })
  expect(firstFault({ ...entry, name: '许青禾' }, rules)?.field).toBe('mail')
  expect(firstFault({ ...entry, name: '许青禾', way: 'phone' }, rules)?.field).toBe('photos')
  expect(faultOf({ ...entry, name: '0000' }, rules, 'name')).toBeUndefined()
  expect(faultOf(entry, rules, 'site')).toBeUndefined()
  expect(faultOf({ ...entry, site: 'a b' }, rules, 'site')).toBe('请填写正确网址')
})
