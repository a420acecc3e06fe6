import { busy, toast } from '@/platform/dialogs'
import { oneAtATime } from '@/ui/actions/guards'

/** Runs an action on an order, then refreshes the list. For what can't be undone, `isMeant` asks the user first. */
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
      // Refreshes the list even if `isMeant` returns false and nothing is done: it may have found out that the order's
      // state has changed.
      changed()
    }
  })
