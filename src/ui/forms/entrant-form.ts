import { computed, reactive, toRefs, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { entrantRules, readCard, toldByCard, type Entrant } from '@/core/entrant'
import type { FormRules } from '@/core/form-rules'
import { usePrivateDraft } from '@/core/private-draft'
import { requireMobile } from '@/core/proofs'
import { isThere, orBlank } from '@/core/records'
import { session, signedIn } from '@/core/session'
import { onReady, readRecord } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { useForm } from './form'

/**
 * The card with which people sign up to events: each user has one, whatever page it is filled in on. `<EntrantForm>`
 * shows it. What the servers know of it fills what is still empty, unless an older address brings it along.
 */
export function useEntrantCard(rules: FormRules<Entrant> = entrantRules, address?: string) {
  const brought = readRecord(address)
  const owner = () => session.vuex_user.id ?? 0
  /** Binding a mobile number may lead into an older account: the card of that one then fills what is still empty. */
  const draft = usePrivateDraft({ card: readCard(brought), filledFor: isThere(brought) ? owner() : undefined })
  const stored = useContent(async () => {
    if (draft.filledFor === owner()) return true
    const known = readCard(await orBlank(addon.signInfo(), {}))
    const typed = Object.entries(draft.card).filter(([, value]) => value)
    Object.assign(draft.card, known, Object.fromEntries(typed))
    draft.filledFor = owner()
    return true
  })
  watch(
    () => toldByCard(draft.card),
    told => Object.assign(draft.card, told),
    { immediate: true },
  )
  const phone = computed(() => session.vuex_user.mobile ?? '')
  const form = useForm(reactive({ ...toRefs(draft.card), phone }), rules)
  // Nobody fills it all in to hear at its end that they need a number.
  onReady(() => void (signedIn() && requireMobile()))

  return {
    form,
    stored,
    /** Without a new picture the one that the servers have stays. */
    save: () => addon.signCreate({ ...form.values, health_report: form.values.health_report || undefined }),
  }
}
export type EntrantCardForm = ReturnType<typeof useEntrantCard>
