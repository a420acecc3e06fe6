import { reactive, watch, type UnwrapNestedRefs } from 'vue'
import { onUnload, usePage } from '@/platform/pages'

/** What somebody fills in on the calling page: a reload brings it back, leaving the page drops it. */
export function useDraft<Draft extends object>(start: Draft): UnwrapNestedRefs<Draft> {
  const key = `draft:${usePage().route.path}`
  const draft = reactive({ ...start, ...(JSON.parse(sessionStorage.getItem(key) ?? '{}') as Partial<Draft>) })
  watch(draft, () => sessionStorage.setItem(key, JSON.stringify(draft)))
  onUnload(() => sessionStorage.removeItem(key))
  return draft as UnwrapNestedRefs<Draft>
}
