import { mobileNumberRule, type FormRules } from '@/core/form-rules'
import { readRecord, useDraft, usePage } from '@/platform/pages'
import { useForm } from '@/ui/forms/form'

/** Whom a venue can ask for, and what they have to say. */
export interface Contact {
  mobile: string
  uName: string
  remarks: string
}

const rules: FormRules<Contact> = {
  mobile: number => (mobileNumberRule.test(number) ? undefined : number ? '请输入正确的手机号' : '请输入手机号码'),
  uName: '请输入用户名',
}

/** What somebody filled in before they had to choose anew comes along with them. */
export function useContact() {
  const known = readRecord<Contact>(usePage().handed.contact)
  return useForm(useDraft<Contact>({ mobile: '', uName: '', remarks: '', ...known }), rules)
}

export const orderFieldsOf = ({ mobile, uName, remarks }: Contact) => ({
  mobile,
  realname: uName,
  remark: remarks,
  type: 'alipay',
  from: 'app',
})
