import { computed, reactive, ref, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { readCard } from '@/core/entrant'
import { reasonOf, Refusal, SignInNeeded } from '@/core/failures'
import { isThere, orBlank, take } from '@/core/records'
import { session } from '@/core/session'
import { readFile } from '@/platform/files'
import { HttpFailure } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { useRepeat } from '@/ui/actions/repeat'
import { useContent } from '@/ui/page/content'
import { maskedCard, maskedName } from './identity'

/** A code is good for so many seconds. */
export const PASS_SECONDS = 300
/** The next one is there before it ends. */
const RENEWAL = PASS_SECONDS - 10
/** A code that got lost is asked for again after so many seconds. */
const PATIENCE = 10

const HEALTH = {
  ticket_status: 0,
  health_info: { mzt: '', health_status: '' },
  acid_info: { acid_status: '' },
  vaccine_info: { vaccine_status: '', date_text: '' },
  clock_info: { status: -1, clock_status: '' },
}
export type Health = typeof HEALTH

/** What the phone keeps, so that the pass is there at once and without a network. It names nobody. */
const KEY = 'eventPass'
const BLANK = {
  owner: 0,
  name: '',
  card: '',
  code: '',
  code_url: '',
  until: 0,
  health: undefined as Health | undefined,
}

const isGreen = ({ health_info }: Health) => health_info.mzt === '绿码'

export function useEventPass() {
  const kept = readStorage<typeof BLANK>(KEY)
  const pass = reactive({ ...BLANK, ...(kept?.owner === session.vuex_user.id && kept) })
  const keep = (code_url = pass.code_url) => writeStorage(KEY, { ...pass, code_url, owner: session.vuex_user.id })

  const person = useContent(async () => {
    const proven = await orBlank(addon.getRealName(), { realname: '', card: '' })
    if (proven.realname) return proven
    // Who has entered with a passport is known by their entry.
    const { name, certificates_number } = readCard(await orBlank(addon.signInfo(), {}))
    return { realname: name, card: certificates_number }
  })
  watch(
    () => person.data,
    data => {
      if (!data) return
      Object.assign(pass, { name: maskedName(data.realname), card: maskedCard(data.card) })
      keep()
    },
  )
  const isPlain = ref(false)
  const shown = computed(() =>
    isPlain.value && person.data ? { name: person.data.realname, card: person.data.card } : pass,
  )

  /** Why the servers hand out no code. */
  const refusal = ref('')
  /** When the next code is wanted. */
  let due = 0
  const renewal = useRepeat(
    async () => {
      if (Date.now() < due) return
      due = Date.now() + RENEWAL * 1000
      const mzt = pass.health?.health_info.mzt
      const reply = await addon.createCode({ mzt }).catch((error: unknown) => {
        if (error instanceof HttpFailure) due = 0
        if (error instanceof Refusal) refusal.value = reasonOf(error)
        throw error
      })
      refusal.value = ''
      // An empty answer is as good as a lost one.
      if (!isThere(reply)) return void (due = 0)
      const { code, code_url } = take(reply, { code: '', code_url: '' })
      Object.assign(pass, { code, code_url, until: Date.now() + PASS_SECONDS * 1000 })
      keep()
      const picture = await embedded(code_url)
      if (pass.code_url === code_url) keep(picture)
    },
    { every: PATIENCE, later: true },
  )
  function renew() {
    due = 0
    void renewal.now()
  }

  const health = useContent(async () => {
    const data = take(await addon.getPageData(), HEALTH)
    const { health_info, acid_info, vaccine_info, clock_info } = HEALTH
    return {
      ...data,
      health_info: take(data.health_info, health_info),
      acid_info: take(data.acid_info, acid_info),
      vaccine_info: take(data.vaccine_info, vaccine_info),
      clock_info: take(data.clock_info, clock_info),
    }
  })
  watch(
    () => health.data,
    data => {
      pass.health = data
      renew()
    },
  )
  // Somebody at the gate needs the code whatever else is missing.
  watch(
    () => health.failure,
    failure => {
      if (failure && !(failure instanceof SignInNeeded)) renew()
    },
  )

  return reactive({
    pass,
    refusal,
    health,
    shown,
    isPlain,
    isWell: computed(() => !pass.health || isGreen(pass.health)),
  })
}

/** The picture itself in place of its address, or the address where the picture's store doesn't hand it out. */
async function embedded(address: string) {
  if (!address || address.startsWith('data:')) return address
  const picture = await readFile(new URL(address, location.href).href).catch(() => undefined)
  if (!picture?.type.startsWith('image/')) return address
  return new Promise<string>(resolve => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => resolve(address)
    reader.readAsDataURL(picture)
  })
}
