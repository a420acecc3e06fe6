import { ask } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { savePages, useDraft } from '@/platform/pages'
import { once } from './guards'

interface Creation<Values extends unknown[], Made> {
  create(...values: Values): Promise<Made>
  /** Looks whether it is there already. Without this nobody can tell, and the user decides. */
  find?(...values: Values): Promise<Made | undefined>
  /** Where the user finds what was created. */
  where: string
}

/**
 * For everything that a tap creates at the servers: an order, a sign-up, a post, a run. A reply that gets lost says
 * neither yes nor no, so before anything is sent again, also after a reload, it is looked for. A page that creates
 * several kinds of things gives each a name.
 */
export function useCreation<Values extends unknown[], Made>(
  { create, find, where }: Creation<Values, Made>,
  name = 'creation',
) {
  const sent = useDraft({ unanswered: false }, name)
  const note = (unanswered: boolean) => {
    sent.unanswered = unanswered
    savePages()
  }

  return once(async (...values: Values) => {
    if (sent.unanswered && find) {
      const made = await find(...values)
      if (made !== undefined) return (note(false), made)
    } else if (sent.unanswered && !(await ask(unsure(where)))) return undefined

    if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
    note(true)
    try {
      const made = await create(...values)
      note(false)
      return made
    } catch (error) {
      if (!(error instanceof HttpFailure)) note(false)
      else
        throw new HttpFailure(
          `request:fail ${find ? '没有收到回复，再点一次会先查看是否已经成功' : `没有收到回复，请先到「${where}」查看`}`,
        )
      throw error
    }
  })
}

/** Asks whoever may have done something already. */
export const unsure = (where: string) => ({
  content: `上一次没有收到回复，可能已经成功。请先到「${where}」查看，没有时再提交。`,
  confirmText: '仍要提交',
  cancelText: '先不提交',
})
