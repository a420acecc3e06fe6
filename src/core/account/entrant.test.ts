import { expect, test } from 'vitest'
import { entrantRules } from './entrant'
import { firstFault } from '../values/form-rules'

const card = {
  name: '许青禾',
  sex: '女',
  nationality: '中国大陆',
  certificates_type: '身份证',
  certificates_number: '470102199804121147',
  birthday: '1998-04-12',
  province: '澜东省',
  city: 'Quenlo市',
  district: '鹭洲区',
  phone: '13800138000',
  email: '青禾1@mail-a.example.com',
  blood_type: 'RH',
  address: '望潮街道1号',
  dress_size: 'M',
  urgent_people: '陈哲',
  urgent_phone: '19900138001',
  health_report: '',
}

test.each([
  [{}, undefined],
  [{ name: '  ', sex: '' }, '请填写名字'],
  [{ name: '0' }, '请填写名字'],
  [{ certificates_number: '470102199804121174' }, '证件号输入错误'],
  [{ certificates_number: '' }, '证件号输入错误'],
  [{ certificates_type: '护照', certificates_number: '' }, '证件号输入错误'],
  [{ certificates_type: '护照', certificates_number: 'E12345678' }, undefined],
  [{ phone: '', email: '' }, '请先绑定手机号'],
  [{ phone: '15400138001' }, '手机号输入错误'],
  [{ email: 'qing.he@example.com' }, undefined],
  [{ email: 'qing.he@example' }, '邮箱输入错误'],
  [{ province: '', blood_type: '' }, '请选择地址'],
  [{ urgent_phone: '15400138001' }, '紧急联系人电话输入错误'],
  [{ urgent_phone: '1380013800' }, '紧急联系人电话输入错误'],
  [{ urgent_phone: '075562345678' }, '紧急联系人电话最多11位，本地固话可以不写区号'],
  [{ urgent_phone: '01062345678' }, undefined],
  [{ urgent_phone: '85261234567' }, undefined],
])("reports the first mistake in a runner's data for a race: fields %j, message %s", (part, fault) => {
  expect(firstFault({ ...card, ...part }, entrantRules)?.message).toBe(fault)
})
