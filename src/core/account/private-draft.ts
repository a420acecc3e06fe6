import { reactive, watch } from 'vue'
import { savePages, savePagesSoon, usePage, type Page } from '@/platform/pages'
import { signedIn } from '../session/session'

const DRAFT_FIELD = 'private'
const drafts = new WeakMap<Page['kept'], object>()

/**
 * A draft with private data, such as an identity number or photos of a card. When the session ends, it is deleted from
 * the phone's storage, but stays on the screen. To use the draft of another page, pass that page.
 */
export function usePrivateDraft<Draft extends object>(start: Draft, { kept }: Pick<Page, 'kept'> = usePage()) {
  const draft = (drafts.get(kept) ?? reactive({ ...start, ...(kept[DRAFT_FIELD] as Draft | undefined) })) as Draft
  drafts.set(kept, draft)
  watch(draft, savePagesSoon)
  watch(
    signedIn,
    isIn => {
      if (isIn) kept[DRAFT_FIELD] = draft
      else delete kept[DRAFT_FIELD]
      savePages()
    },
    { immediate: true },
  )
  return draft
}
