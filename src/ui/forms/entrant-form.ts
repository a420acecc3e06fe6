import { computed, reactive, toRefs, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { entrantRules, parseEntrantCard, birthdayAndSexOf, type Entrant } from '@/core/account/entrant'
import type { FormRules } from '@/core/values/form-rules'
import { usePrivateDraft } from '@/core/account/private-draft'
import { requireMobile } from '@/core/account/requirements'
import { isThere, blankIfRefused } from '@/core/api/records'
import { session, signedIn } from '@/core/session/session'
import { onReady, readRecord } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { askBeforeLoss } from '@/ui/page/leave'
import { useForm } from './form'

/**
 * The form for the entrant card, with which a user signs up for events. Each user has one card, and all pages edit the
 * same one. `<EntrantForm>` shows it. The card from the servers fills the empty fields, unless the page was opened with
 * a card in its query (`address`).
 */
export function useEntrantCard(rules: FormRules<Entrant> = entrantRules, address?: string) {
  const brought = readRecord(address)
  const owner = () => session.vuex_user.id ?? 0
  /**
   * `filledFor` is the user whose stored card has filled the form. When a user binds a mobile number, they may be
   * switched to an older account: the card of that account then fills the fields that are still empty. `isTyped` says
   * whether they have typed anything since the card was last saved.
   */
  const draft = usePrivateDraft({
    card: parseEntrantCard(brought),
    filledFor: isThere(brought) ? owner() : undefined,
    isTyped: false,
  })
  const stored = useContent(async () => {
    if (draft.filledFor === owner()) return true
    const known = parseEntrantCard(await blankIfRefused(addon.signInfo(), {}))
    const typed = Object.entries(draft.card).filter(([, value]) => value)
    Object.assign(draft.card, known, Object.fromEntries(typed))
    draft.filledFor = owner()
    return true
  })
  watch(
    () => birthdayAndSexOf(draft.card),
    told => Object.assign(draft.card, told),
    { immediate: true },
  )
  const phone = computed(() => session.vuex_user.mobile ?? '')
  const form = useForm(reactive({ ...toRefs(draft.card), phone }), rules)
  askBeforeLoss(() => draft.isTyped)
  // Asks for a mobile number first. Otherwise users would fill in the whole form before they learn that they need one.
  onReady(() => void (signedIn() && requireMobile()))

  return {
    form,
    stored,
    markTyped: () => void (draft.isTyped = true),
    /** Saves the card. Without a new picture of the health report, the servers keep the old one. */
    async save() {
      await addon.signCreate({ ...form.values, health_report: form.values.health_report || undefined })
      draft.isTyped = false
    },
  }
}
export type EntrantCardForm = ReturnType<typeof useEntrantCard>
