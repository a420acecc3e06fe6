import { mobileNumberRule, type FormRules } from '@/core/values/form-rules'
import { session } from '@/core/session/session'
import { readRecord, useDraft, usePage } from '@/platform/pages'
import { useForm } from '@/ui/forms/form'

/** Whom the venue can contact about an order, with the user's remarks. */
export interface Contact {
  mobile: string
  uName: string
  remarks: string
}

const rules: FormRules<Contact> = {
  mobile: number => (mobileNumberRule.test(number) ? undefined : number ? '请输入正确的手机号' : '请输入手机号码'),
  uName: '请输入用户名',
}

/** The contact form, filled in from the user's profile or with what they had typed before they chose other hours. */
export function useContact() {
  const known = readRecord<Contact>(usePage().handed.contact)
  const { mobile = '', nickname = '' } = session.vuex_user
  return useForm(useDraft<Contact>({ mobile, uName: nickname, remarks: '', ...known }), rules)
}

export const orderFieldsOf = ({ mobile, uName, remarks }: Contact) => ({
  mobile,
  realname: uName,
  remark: remarks,
  type: 'alipay',
  from: 'app',
})
