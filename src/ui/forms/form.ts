import { computed, reactive, shallowReactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { faultOf, firstFault, type FormRules } from '@/core/form-rules'
import { toast } from '@/platform/dialogs'

/** What is typed in a form, and what must hold of it. `<FormRow>` shows a line of it, `<SubmitButton>` ends it. */
export interface Form<Values extends object> {
  readonly values: Values
  readonly isRight: boolean
  write(field: keyof Values, value: unknown): void
  /** Whether the form can't do without the field. */
  needs(field: keyof Values): boolean
  faultOf(field: keyof Values): string | undefined
  /** The same once it is time to say so: what somebody has not come to yet is no mistake. */
  shownFaultOf(field: keyof Values): string | undefined
  /** The user is done with a field. */
  leave(field: keyof Values): void
  /** A control that takes its time, such as an upload, says why a field must still wait. */
  awaits(field: keyof Values, reason: () => string | undefined): void
  /** Begins anew with these values, none of which is a mistake yet. */
  restart(values: Values): void
  /** Whether all is right. If not, it says what comes first, and every row what is wrong with it. */
  check(): boolean
  /** Where the last check stopped; each check tells anew. */
  readonly stop: { field?: keyof Values }
}

/** `useForm(draft, { name: '请填写姓名', phone: [mobileNumberRule, '手机号输入错误'] })` */
export function useForm<Values extends object>(source: MaybeRefOrGetter<Values>, rules: FormRules<Values>) {
  const values = () => toValue(source)
  /** The fields whose faults are shown. */
  const seen = reactive(new Set<PropertyKey>())
  const stop = shallowRef<Form<Values>['stop']>({})
  const awaited = shallowReactive(new Map<keyof Values, () => string | undefined>())
  const fault = (field: keyof Values) => awaited.get(field)?.() ?? faultOf(values(), rules, field)
  const first = computed(() => firstFault(values(), rules, fault))

  const form: Form<Values> = {
    get values() {
      return values()
    },
    get isRight() {
      return !first.value
    },
    get stop() {
      return stop.value
    },
    write: (field, value) => void Object.assign(values(), { [field]: value }),
    needs: field => faultOf({ ...values(), [field]: '' }, rules, field) !== undefined,
    faultOf: fault,
    shownFaultOf: field => (seen.has(field) ? fault(field) : undefined),
    leave: field => {
      if (values()[field]) seen.add(field)
    },
    awaits: (field, reason) => void awaited.set(field, reason),
    restart(start) {
      Object.assign(values(), start)
      seen.clear()
    },
    check() {
      if (!first.value) return true
      for (const field in rules) seen.add(field)
      stop.value = first.value
      toast(first.value.message, { icon: 'error' })
      return false
    },
  }
  return form
}
