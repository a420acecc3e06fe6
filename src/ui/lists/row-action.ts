import type { Reply } from '@/core/api/client'
import { Refusal } from '@/core/failures'
import { ask, busy, toast, type Question } from '@/platform/dialogs'
import { oneAtATime } from '@/ui/actions/guards'

/** A question covers the list, and with it the row that it is about: so its own words say which row is meant. */
export const aboutRow = (row: string, question: Question): Question => ({
  ...question,
  content: [row, question.content].filter(Boolean).join('\n'),
})

interface RowQuestion extends Question {
  of: string
}

/**
 * Does something about a row of a list, after a question where one is given. The list shows what has come of it, also
 * when somebody else was quicker or the reply got lost.
 */
export const useRowAction = (list: { renew(): unknown }, { icons }: { icons?: boolean } = {}) =>
  oneAtATime(async (send: () => Promise<Reply>, question?: RowQuestion) => {
    if (question && !(await ask(aboutRow(question.of, question)))) return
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
