import { reactive } from 'vue'
import { addon } from '@/core/api/addon'
import { useToggle } from '@/ui/actions/toggle'

interface Follow {
  user: number
  isOn: boolean
  /** Id of the server's record of it, where a page was told. */
  record?: string
}

/** Whom the user follows and whom not, as far as the servers have said: all pages show the same. */
const follows = reactive(new Map<number, Follow>())

/** Records end with their follow, whatever a page still says: the next follow has another. */
const ended = new Set<string>()

export const followOf = (user: number) => follows.get(user)

export function learnFollow(user: number, isOn: boolean, record?: string) {
  const known = { user, isOn, record: record && ended.has(record) ? undefined : record }
  const follow = follows.get(user)
  if (follow) Object.assign(follow, known)
  else follows.set(user, known)
}

export const toggleFollow = useToggle<Follow>({
  isOn: ({ isOn }) => isOn,
  show: (follow, isOn) => (follow.isOn = isOn),
  async send(follow, isOn) {
    const { user, record } = follow
    if (isOn) return addon.newfollow({ follow_id: user })
    if (!record) return addon.canceling({ common_id: user })
    ended.add(record)
    follow.record = undefined
    await addon.cancelfollow({ id: record })
  },
})
