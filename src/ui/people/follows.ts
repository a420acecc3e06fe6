import { reactive } from 'vue'
import { addon } from '@/core/api/addon'
import { useToggle } from '@/ui/actions/guards'

interface Follow {
  user: number
  isOn: boolean
  /** Id of the server's record of it, where a page was told. */
  record?: string
}

/** Whom the user follows and whom not, as far as the servers have said: all pages show the same. */
const follows = reactive(new Map<number, Follow>())

export const followOf = (user: number) => follows.get(user)

export function learnFollow(user: number, isOn: boolean, record?: string) {
  const follow = follows.get(user)
  if (follow) Object.assign(follow, { isOn, record })
  else follows.set(user, { user, isOn, record })
}

export const toggleFollow = useToggle<Follow>({
  isOn: ({ isOn }) => isOn,
  show: (follow, isOn) => (follow.isOn = isOn),
  async send(follow, isOn) {
    const { user, record } = follow
    if (isOn) return addon.newfollow({ follow_id: user })
    if (!record) return addon.canceling({ common_id: user })
    await addon.cancelfollow({ id: record })
    // It ended with the follow; the next one has another.
    follow.record = undefined
  },
})
