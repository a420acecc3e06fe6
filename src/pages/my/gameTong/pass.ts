import { computed, reactive, ref, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { parseEntrantCard } from '@/core/account/entrant'
import { reasonOf, Refusal, SignInNeeded } from '@/core/api/failures'
import { isThere, blankIfRefused, parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { readFile } from '@/platform/files'
import { HttpFailure } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { useRepeat } from '@/ui/actions/repeat'
import { useContent } from '@/ui/page/content'
import { cardOnPass, nameOnPass } from './identity'

/** How long the code of an event pass is valid. */
export const PASS_SECONDS = 300
/** When the code of an event pass is this old, the next one is loaded, shortly before the old one expires. */
const RENEWAL_SECONDS = PASS_SECONDS - 10
/** If the reply with a code gets lost, another is requested after this time. */
const RETRY_SECONDS = 10

const BLANK_HEALTH = {
  ticket_status: 0,
  health_info: { mzt: '', health_status: '' },
  acid_info: { acid_status: '' },
  vaccine_info: { vaccine_status: '', date_text: '' },
  clock_info: { status: -1, clock_status: '' },
}
export type Health = typeof BLANK_HEALTH

/**
 * Storage key of the pass, so that it can be shown at once, and offline. Names and card numbers are only stored masked.
 */
const PASS_KEY = 'eventPass'
const BLANK_PASS = {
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
  const kept = readStorage<typeof BLANK_PASS>(PASS_KEY)
  const pass = reactive({ ...BLANK_PASS, ...(kept?.owner === session.vuex_user.id && kept) })
  const keep = (code_url = pass.code_url) => writeStorage(PASS_KEY, { ...pass, code_url, owner: session.vuex_user.id })

  const person = useContent(async () => {
    const proven = await blankIfRefused(addon.getRealName(), { realname: '', card: '' })
    if (proven.realname) return proven
    // Users who entered a race with a passport have no verified identity, so the name comes from their entry.
    const { name, certificates_number } = parseEntrantCard(await blankIfRefused(addon.signInfo(), {}))
    return { realname: name, card: certificates_number }
  })
  watch(
    () => person.data,
    data => {
      if (!data) return
      Object.assign(pass, { name: nameOnPass(data.realname), card: cardOnPass(data.card) })
      keep()
    },
  )
  const isPlain = ref(false)
  const shown = computed(() =>
    isPlain.value && person.data ? { name: person.data.realname, card: person.data.card } : pass,
  )

  /** Why the servers refuse to send a code; empty if they don't. */
  const refusal = ref('')
  /** When the next code is to be loaded (ms). */
  let due = 0
  const renewal = useRepeat(
    async () => {
      if (Date.now() < due) return
      due = Date.now() + RENEWAL_SECONDS * 1000
      const mzt = pass.health?.health_info.mzt
      const reply = await addon.createCode({ mzt }).catch((error: unknown) => {
        if (error instanceof HttpFailure) due = 0
        if (error instanceof Refusal) refusal.value = reasonOf(error)
        throw error
      })
      refusal.value = ''
      // An empty reply counts as lost: another code is requested soon.
      if (!isThere(reply)) return void (due = 0)
      const { code, code_url } = parseRecord(reply, { code: '', code_url: '' })
      Object.assign(pass, { code, code_url, until: Date.now() + PASS_SECONDS * 1000 })
      keep()
      const picture = await toDataUrl(code_url)
      if (pass.code_url === code_url) keep(picture)
    },
    { every: RETRY_SECONDS, later: true },
  )
  function renew() {
    due = 0
    void renewal.now()
  }

  const health = useContent(async () => {
    const data = parseRecord(await addon.getPageData(), BLANK_HEALTH)
    const { health_info, acid_info, vaccine_info, clock_info } = BLANK_HEALTH
    return {
      ...data,
      health_info: parseRecord(data.health_info, health_info),
      acid_info: parseRecord(data.acid_info, acid_info),
      vaccine_info: parseRecord(data.vaccine_info, vaccine_info),
      clock_info: parseRecord(data.clock_info, clock_info),
    }
  })
  watch(
    () => health.data,
    data => {
      pass.health = data
      renew()
    },
  )
  // The code is loaded even if the health data can't be, as the user may be waiting at the entrance.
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

/** Returns the picture as a data URL, so that it can be stored; if it can't be loaded, returns its address. */
async function toDataUrl(address: string) {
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
