import { reactive } from 'vue'
import { addon } from '@/core/api/addon'
import { session } from '@/core/session/session'
import { parseRecord } from '@/core/api/records'
import { useContent } from '@/ui/page/content'
import { useToggle } from '@/ui/actions/toggle'

/** How many users like a match, and whether this user does. */
export function useMatchLikes(match_id: string) {
  const likes = useContent(async () => {
    const answer = await addon.getCollectlist({ match_id, 'custom[type]': '0' })
    const { total, rows } = parseRecord(answer, { total: 0, rows: [] as { user_id: number }[] })
    const isOn = rows.some(({ user_id }) => Number(user_id) === session.vuex_user.user_id)
    return reactive({ count: Number(total), isOn })
  })
  const toggle = useToggle<{ count: number; isOn: boolean }>({
    now: () => likes.data,
    isOn: ({ isOn }) => isOn,
    show: (likes, isOn) => Object.assign(likes, { isOn, count: Math.max(0, likes.count + (isOn ? 1 : -1)) }),
    async send(_, isOn) {
      const { msg } = await addon.getCollecttoggle.reply({ match_id, type: 0 })
      // The like was changed on another phone meanwhile, so load it again.
      if ((msg === '点赞成功') !== isOn) void likes.load()
    },
  })
  return { likes, toggleLike: () => likes.data && toggle(likes.data) }
}
