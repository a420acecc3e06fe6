import { computed, reactive, toRefs } from 'vue'
import { entrantRules, type EntrantCard } from '@/core/entrant'
import { session } from '@/core/session'
import { useForm } from './form'

/** The form in which people sign up to events, over a card that is kept as a draft. `<EntrantForm>` shows it. */
export const useEntrantForm = (card: EntrantCard) =>
  useForm(reactive({ ...toRefs(card), phone: computed(() => session.vuex_user.mobile ?? '') }), entrantRules)
