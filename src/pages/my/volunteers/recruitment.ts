import { addon } from '@/core/api/addon'
import { parseList } from '@/core/api/records'
import { ask, toast } from '@/platform/dialogs'
import type { PageNavigation } from '@/platform/pages'

/** Default values of a row in the list of races, which also holds the calls for volunteers. */
const BLANK_ROW = { id: 0, activity_type: 0, title: '', match_status: '' }

/**
 * Opens the current call for volunteers, if there is one. With `why`, the reason why the user can't help yet, they are
 * asked first.
 */
export async function openRecruitment({ open, isOnTop }: PageNavigation, why = '') {
  const rows = parseList<typeof BLANK_ROW>(await addon.getMatchlist({}), BLANK_ROW)
  const call = rows.find(({ activity_type, match_status }) => activity_type === 2 && match_status === '报名中')
  if (!isOnTop()) return
  if (!call) return toast(why || '现在没有志愿者招募')
  const content = `${why}\n${call.title}正在进行`
  if (!why || (await ask({ content, confirmText: '去看看' }))) open('/pages/game/game_activity', { id: call.id })
}
