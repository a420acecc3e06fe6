import { reactive } from 'vue'
import { addon } from '@/core/api/addon'
import { useToggle } from '@/ui/actions/toggle'

interface Follow {
  user: number
  isOn: boolean
  /** Id of the server's record of this follow, if a page has received it. */
  record?: string
}

/** By user id: whether the signed-in user follows them, if the servers have said so. All pages share this. */
const follows = reactive(new Map<number, Follow>())

/**
 * Ids of follow records that ended when the user stopped following. They are ignored if a page still names them, as the
 * next follow gets a new record.
 */
const endedRecords = new Set<string>()

export const followOf = (user: number) => follows.get(user)

export function noteFollow(user: number, isOn: boolean, record?: string) {
  const known = { user, isOn, record: record && endedRecords.has(record) ? undefined : record }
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
    endedRecords.add(record)
    follow.record = undefined
    await addon.cancelfollow({ id: record })
  },
})
