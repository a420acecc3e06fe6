import { emailRule, mobileNumberRule, type FormRules } from '../values/form-rules'
import { parseIdNumber } from '../values/id-card'
import { isRecord } from '../api/records'

/** Data that events ask for when a user signs up. The server stores one such card for each user. */
export const emptyCard = {
  name: '',
  sex: '',
  nationality: '',
  certificates_type: '',
  certificates_number: '',
  birthday: '',
  province: '',
  city: '',
  district: '',
  email: '',
  /** Blood type without the "型" that the form shows behind it: "A" for "A型". */
  blood_type: '',
  address: '',
  dress_size: '',
  urgent_people: '',
  urgent_phone: '',
  /** URL of a photo of the health report. */
  health_report: '',
}
export type EntrantCard = typeof emptyCard

/**
 * A user's data for sign-ups as the servers store them: with more fields than the form has, and perhaps without some of
 * them.
 */
export type StoredCard = Partial<EntrantCard> & { phone?: string; health_report_list?: string[] | null }

/** Converts the stored sign-up data of a user to the fields of the form. Without such data, the fields are empty. */
export function parseEntrantCard(record?: unknown): EntrantCard {
  const stored: StoredCard = isRecord(record) ? record : {}
  const health_report = stored.health_report_list?.[0]
  const texts = Object.keys(emptyCard).map(field => [field, stored[field as keyof EntrantCard] ?? ''])
  return { ...emptyCard, ...Object.fromEntries(texts), health_report: health_report ?? '' }
}

export const entrantChoices = {
  sex: ['男', '女'],
  certificates_type: ['身份证', '护照'],
  blood_type: ['A型', 'B型', 'AB型', 'O型', 'RH型', '不清楚'],
  dress_size: ['XS', 'S', 'M', 'L', 'XL', '2XL', '3XL', '4XL'],
}

/** Reads birthday and sex from the number of a mainland identity card. */
export const birthdayAndSexOf = ({ certificates_type, certificates_number }: EntrantCard) =>
  certificates_type === '身份证' ? parseIdNumber(certificates_number) : undefined

/** Checks the phone number of the user's account. Users without one are told to bind a phone number first. */
const phoneRule = (phone: string) =>
  mobileNumberRule.test(phone) ? undefined : phone ? '手机号输入错误' : '请先绑定手机号'

/**
 * Checks the number of the emergency contact. Besides mobile numbers of the mainland, it may be a landline, also
 * without its area code, or a number of Hong Kong or Macau. The servers' field holds eleven digits.
 */
const urgentPhoneRule = (number: string) => {
  if (mobileNumberRule.test(number) || /^([2-9]\d{6,7}|0\d{9,10}|85[23]\d{8})$/.test(number)) return undefined
  return number.length > 11 ? '紧急联系人电话最多11位，本地固话可以不写区号' : '紧急联系人电话输入错误'
}

/**
 * The data with which a user signs up for an event: the fields of their card, and the phone number of their account.
 */
export type Entrant = EntrantCard & { phone: string }

export const entrantRules: FormRules<Entrant> = {
  name: '请填写名字',
  sex: '请选择性别',
  nationality: '请选择国籍/地区',
  certificates_type: '请选择证件类型',
  certificates_number: [
    (number, card) => (card.certificates_type === '身份证' ? !!birthdayAndSexOf(card) : /\S/.test(number)),
    '证件号输入错误',
  ],
  birthday: '请选择出生日期',
  phone: phoneRule,
  email: [emailRule, '邮箱输入错误'],
  province: '请选择地址',
  blood_type: '请选择血型',
  address: '请填写详细地址',
  dress_size: '请选择衣服型号',
  urgent_people: '请填写紧急联系人',
  urgent_phone: urgentPhoneRule,
}

/** Runners also have to upload a health report. */
export const playerRules: FormRules<Entrant> = { ...entrantRules, health_report: '请上传图片' }

/** Rules for the form for volunteers. It has other messages and another order of fields than the form for runners. */
export const volunteerRules: FormRules<Entrant> = {
  name: '请填写姓名',
  sex: '请选择性别',
  nationality: '请选择国家与地区',
  certificates_type: '请选择证件类型',
  certificates_number: entrantRules.certificates_number,
  birthday: '请填写出生日期',
  phone: entrantRules.phone,
  email: [emailRule, '邮箱输入错误'],
  blood_type: '请选择血型',
  province: '请填写现居地',
  address: '请填写详细地址',
  dress_size: '请填写服装尺寸',
  urgent_people: '请填写紧急联系人',
  urgent_phone: entrantRules.urgent_phone,
}
