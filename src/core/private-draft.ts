import { reactive, watch } from 'vue'
import { savePages, saveSoon, usePage, type Page } from '@/platform/pages'
import { signedIn } from './session'

const NAME = 'private'
const drafts = new WeakMap<Page['kept'], object>()

/**
 * A draft that holds somebody's identity number or photos of their card. Once the session has ended it stays on the
 * screen for them, but no longer on the phone. Pages that work on the same one say on which page it lies.
 */
export function usePrivateDraft<Draft extends object>(start: Draft, { kept }: Pick<Page, 'kept'> = usePage()) {
  const draft = (drafts.get(kept) ?? reactive({ ...start, ...(kept[NAME] as Draft | undefined) })) as Draft
  drafts.set(kept, draft)
  watch(draft, saveSoon)
  watch(
    signedIn,
    isIn => {
      if (isIn) kept[NAME] = draft
      else delete kept[NAME]
      savePages()
    },
    { immediate: true },
  )
  return draft
}
