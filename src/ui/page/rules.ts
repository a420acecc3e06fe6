import { openLazyOverlay } from '@/platform/dialogs'

/** Shows the rules of an event over the page. */
export const showRules = (rules: { html?: string; text?: string }) =>
  openLazyOverlay<void>(() => import('./RulesBox.vue'), rules)
