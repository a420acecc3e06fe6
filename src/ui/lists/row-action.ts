import type { Reply } from '@/core/api/client'
import { Refusal } from '@/core/api/failures'
import { ask, busy, toast, type Question } from '@/platform/dialogs'
import { oneAtATime } from '@/ui/actions/guards'

/** Adds the name of the row to a question about it, as the dialog covers the list. */
export const withRowName = (row: string, question: Question): Question => ({
  ...question,
  content: [row, question.content].filter(Boolean).join('\n'),
})

interface RowQuestion extends Question {
  of: string
}

/**
 * Sends an action for a row of a list. With a `question`, the user must confirm the action first. The list is refreshed
 * even if the action has failed: another user may have been quicker, or the reply got lost.
 */
export const useRowAction = (list: { renew(): unknown }, { icons }: { icons?: boolean } = {}) =>
  oneAtATime(async (send: () => Promise<Reply>, question?: RowQuestion) => {
    if (question && !(await ask(withRowName(question.of, question)))) return
    try {
      const { msg } = await send().finally(busy())
      toast(msg, { icon: icons ? 'success' : undefined })
    } catch (error) {
      if (!(icons && error instanceof Refusal && error.message)) throw error
      toast(error.message, { icon: 'error' })
    } finally {
      void list.renew()
    }
  })
