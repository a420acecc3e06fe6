import { computed, reactive, shallowReactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { faultOf, firstFault, type FormRules } from '@/core/form-rules'
import { toast } from '@/platform/dialogs'
import type { Uploads } from './upload'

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
  /** A field whose files take their time is right once they have arrived. Answers how to stop waiting. */
  awaits(field: keyof Values, files: OnTheirWay): () => void
  /** Begins anew with these values, none of which is a mistake yet. */
  restart(values: Values): void
  /** Whether all is right. If not, it says what comes first, and every row what is wrong with it. */
  check(): boolean
  /** The same for whoever is done: when all else is right, it waits for the files that are on their way. */
  ready(): Promise<boolean>
  /** Where the last check stopped; each check tells anew. */
  readonly stop: { field?: keyof Values }
}

type OnTheirWay = Pick<Uploads, 'busy' | 'fault' | 'arrived'>

/** `useForm(draft, { name: '请填写姓名', phone: [mobileNumberRule, '手机号输入错误'] })` */
export function useForm<Values extends object>(source: MaybeRefOrGetter<Values>, rules: FormRules<Values>) {
  const values = () => toValue(source)
  /** The fields whose faults are shown. */
  const seen = reactive(new Set<PropertyKey>())
  const stop = shallowRef<Form<Values>['stop']>({})
  const awaited = shallowReactive(new Map<keyof Values, OnTheirWay>())
  const fault = (field: keyof Values) => awaited.get(field)?.fault ?? faultOf(values(), rules, field)
  /** A file that somebody has picked is meant to go along, also where none is needed. */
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
