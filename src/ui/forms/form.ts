import { computed, reactive, shallowReactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { faultOf, firstFault, type FormRules } from '@/core/values/form-rules'
import { toast } from '@/platform/dialogs'
import type { Uploads } from './upload'

/** The values of a form, and the rules for them. `<FormRow>` shows a field, and `<SubmitButton>` submits the form. */
export interface Form<Values extends object> {
  readonly values: Values
  readonly isRight: boolean
  write(field: keyof Values, value: unknown): void
  /** Whether the field is required. */
  needs(field: keyof Values): boolean
  faultOf(field: keyof Values): string | undefined
  /**
   * The fault to show at a field: undefined until the user has filled in the field and left it, or has tried to submit
   * the form.
   */
  shownFaultOf(field: keyof Values): string | undefined
  /** Call this when the user leaves a field: from then on its faults are shown, unless the field is empty. */
  leave(field: keyof Values): void
  /** Makes a field valid only once its files are uploaded. Returns a function that ends this. */
  awaits(field: keyof Values, files: AwaitedFiles): () => void
  /** Starts over with these values. Faults are hidden until the user is done with a field again. */
  restart(values: Values): void
  /** Returns whether all fields are valid. If not, a toast names the first fault, and each row shows its own. */
  check(): boolean
  /**
   * Checks the form before it is submitted, and returns whether it is valid. If everything else is valid, first waits
   * for files that are still being uploaded.
   */
  ready(): Promise<boolean>
  /** The first invalid field of the latest check. Each failed check sets a new object, so that watchers notice it. */
  readonly stop: { field?: keyof Values }
}

type AwaitedFiles = Pick<Uploads, 'busy' | 'fault' | 'arrived'>

/**
 * Makes a form from a draft and its rules: `useForm(draft, { name: '请填写姓名', phone: [mobileNumberRule, '手机号输入错误'] })`
 */
export function useForm<Values extends object>(source: MaybeRefOrGetter<Values>, rules: FormRules<Values>) {
  const values = () => toValue(source)
  /** The fields whose faults are shown. */
  const seen = reactive(new Set<PropertyKey>())
  const stop = shallowRef<Form<Values>['stop']>({})
  const awaited = shallowReactive(new Map<keyof Values, AwaitedFiles>())
  const fault = (field: keyof Values) => awaited.get(field)?.fault ?? faultOf(values(), rules, field)
  /** The first fault of the picked files. They must be uploaded even if the field isn't required. */
  const fileFault = () => {
    for (const [field, { fault: message }] of awaited) if (message) return { field, message }
    return undefined
  }
  const first = computed(() => firstFault(values(), rules, fault) ?? fileFault())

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
    awaits(field, files) {
      awaited.set(field, files)
      return () => void (awaited.get(field) === files && awaited.delete(field))
    },
    restart(start) {
      Object.assign(values(), start)
      seen.clear()
    },
    check() {
      if (!first.value) return true
      for (const field of [...Object.keys(rules), ...awaited.keys()]) seen.add(field)
      stop.value = first.value
      toast(first.value.message, { icon: 'error' })
      return false
    },
    async ready() {
      const wrong = firstFault(values(), rules, field => (awaited.get(field)?.busy ? undefined : fault(field)))
      if (!wrong) await Promise.all([...awaited.values()].map(files => files.arrived()))
      return form.check()
    },
  }
  return form
}
