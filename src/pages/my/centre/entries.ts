import { addon } from '@/core/api/addon'
import { reasonOf, Refusal } from '@/core/api/failures'
import { requireMobile, requireRealName, requireRunner } from '@/core/account/requirements'
import { parseRecord } from '@/core/api/records'
import { HttpFailure } from '@/platform/http'
import type { Page } from '@/platform/pages'
import { openRecruitment } from '../volunteers/recruitment'

interface Entry {
  name: string
  icon: string
  url: string
  note?: string
  /**
   * Returns whether the user may open the page; if not, tells them why. A returned object means yes, and is added to
   * the page's address.
   */
  gate?: (page: Page) => Promise<boolean | { integral_level: number }>
}

/**
 * Returns whether the user may open the workbench: the servers know who is on duty. The app asks for a verified
 * identity only after a refusal, as staff with a passport can't have one. If the servers can't be reached, everybody
 * may open the workbench, as it also serves to report emergencies offline.
 */
async function requireStaff(page: Page) {
  try {
    await addon.jurisdiction()
    return true
  } catch (error) {
    if (error instanceof HttpFailure) return true
    if (error instanceof Refusal && !(await requireRealName(page))) return false
    throw error
  }
}

async function volunteerLevel(page: Page) {
  try {
    const { integral_level } = parseRecord(await addon.get_vol_info(), { integral_level: 0 })
    return { integral_level }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    await openRecruitment(page, reasonOf(error))
    return false
  }
}

const merchant: Entry = { name: '商家', icon: '/static/my/merchant.png', url: '/pages/merchant/index' }

export const recordEntries = (isMerchant = false): Entry[] => [
  { name: '奖章', icon: '/static/my/my1.png', url: './medal' },
  { name: '赛事', icon: '/static/my/my2.png', url: './myMatch/index' },
  { name: '赛事纪念册', icon: '/static/my/my5.png', url: './PhotoAlbum/my_photo' },
  { name: '证书', icon: '/static/my/my4.png', url: './certificate/group' },
  { name: '订单', icon: '/static/my/my6.png', url: './order/myOrder' },
  { name: '课程', icon: '/static/my/my7.png', url: '/pages/payment/myPayment' },
  { name: '志愿者', icon: '/static/my/volunteers.png', url: './volunteers/myVolunteers', gate: volunteerLevel },
  { name: '赛事通', icon: '/static/my/gameTong.png', url: './gameTong/oneGame', gate: requireRunner },
  { name: '存储柜', icon: '/static/my/cabinet.png', url: './cabinet' },
  ...(isMerchant ? [merchant] : []),
  { name: '预约记录', icon: '/static/my/reserve.png', url: '/pages/reserve/index' },
  { name: '语音机器人', icon: '/static/my/robot.png', url: './robotMsg?shop_id=1' },
]

export const dutyEntries: Entry[] = [
  { name: '指导员履职', icon: '/static/my/instructor.png', url: './sinceThe/since' },
  {
    name: '选手服务台',
    icon: '/static/my/player.png',
    url: './contestantInfoDesk/playerService',
    gate: async page => (await requireMobile()) && requireRunner(page),
  },
  {
    name: '工作台',
    icon: '/static/my/workbench.png',
    url: './workbench/workbench',
    gate: async page => (await requireMobile()) && requireStaff(page),
  },
]

/** Further services on the tab 我的. An entry without `url` calls the customer service. */
export const serviceEntries: Entry[] = [
  {
    name: '报名卡',
    note: '可用于线上/线下赛事或运动团活动等',
    icon: '/static/my/baomingka.png',
    url: './perInformation',
  },
  { name: '意见反馈', icon: '/static/my/opinion.png', url: './opinion' },
  { name: '联系客服', note: '工作日：09:00 - 18:00', icon: '/static/my/phone.png', url: '' },
  { name: '帮助中心', icon: '/static/my/abc.png', url: './help' },
]

export async function openEntry(page: Page, { url, gate }: Entry) {
  const pass = gate ? await gate(page) : true
  if (pass) page.open(url, pass === true ? {} : pass)
}
