import { addon } from '@/core/api/addon'
import { takeList } from '@/core/records'
import { ask, toast } from '@/platform/dialogs'
import type { Ways } from '@/platform/pages'

/** Matches are listed together with the calls for their volunteers. */
const CALL = { id: 0, activity_type: 0, title: '', match_status: '' }

/** Leads to the open call for volunteers, if there is one: at once, or having told somebody why they can't help yet. */
export async function leadToCall({ open, isOnTop }: Ways, why = '') {
  const rows = takeList<typeof CALL>(await addon.getMatchlist({}), CALL)
  const call = rows.find(({ activity_type, match_status }) => activity_type === 2 && match_status === '报名中')
  if (!isOnTop()) return
  if (!call) return toast(why || '现在没有志愿者招募')
  const content = `${why}\n${call.title}正在进行`
  if (!why || (await ask({ content, confirmText: '去看看' }))) open('/pages/game/game_activity', { id: call.id })
}
