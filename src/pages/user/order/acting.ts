import { busy, toast } from '@/platform/dialogs'
import { oneAtATime } from '@/ui/actions/guards'

/** Does something to an order in its list, which is to show what came of it. What can't be undone is asked about first. */
export const useOrderAct = (changed: () => void) =>
  oneAtATime(async (run: () => Promise<unknown>, said: string, isMeant?: () => Promise<boolean | undefined>) => {
    let done: (() => void) | undefined
    try {
      if (isMeant && !(await isMeant())) return
      done = busy('请稍候')
      await run()
      toast(said)
    } finally {
      done?.()
      // Also when the question itself has found out that the order stands otherwise.
      changed()
    }
  })
