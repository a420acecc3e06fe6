import { reactive } from 'vue'
import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { useContent } from '@/ui/page/content'

/** 0 is off. */
const BLANK_FLAGS = { iscomments: 0, isfabulous: 0, ismy: 0, isaddfans: 0, isprivate: 0, isglobal: 0 }
export type NoticeKind = keyof typeof BLANK_FLAGS
type Flags = Record<NoticeKind, number | string>

/**
 * The user's notification settings. The servers can only toggle a setting. So it is never toggled before its state is
 * known, nor again before the reply.
 */
export function useNoticeSettings(isOn: (flag: number | string) => boolean, heard = (_flags: Flags) => {}) {
  const record = useContent(async () => {
    const flags = parseRecord<Flags>(await v1.getAppUserNoticeRecord(), BLANK_FLAGS)
    heard(flags)
    return flags
  })
  /** Settings that the user has just changed, until the servers reply. */
  const chosen = reactive(new Map<NoticeKind, boolean>())

  async function turn(kind: NoticeKind) {
    if (!record.data || chosen.has(kind)) return undefined
    const on = !isOn(record.data[kind])
    chosen.set(kind, on)
    try {
      const { msg } = await v1.setAppUserNotice.reply({ type: kind })
      record.data = { ...record.data, [kind]: Number(on) }
      return msg
    } catch (error) {
      // Without a reply, it is unknown whether the setting has changed. None can be changed until they are loaded
      // again.
      if (!(error instanceof Refusal)) record.data = undefined
      throw error
    } finally {
      chosen.delete(kind)
      void record.load()
    }
  }

  return {
    record,
    turn,
    isOn: (kind: NoticeKind) => chosen.get(kind) ?? (!!record.data && isOn(record.data[kind])),
  }
}
