import { computed, watch } from 'vue'
import type { DeliveryAddress } from '@/core/shop/addresses'
import { addon } from '@/core/api/addon'
import { globalData } from '@/core/app/app'
import { endpointConfig } from '@/core/config'
import { checkPaid, payWith } from '@/core/orders/paying'
import { usePrivateDraft } from '@/core/account/private-draft'
import { parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { showWebPage } from '@/core/content/web-page'
import { toast } from '@/platform/dialogs'
import { onShow, onUnload, usePage } from '@/platform/pages'
import { checkPrice } from '@/ui/orders/check-price'
import { useContent } from '@/ui/page/content'
import { useCreation } from '@/ui/actions/creation'

interface Pack {
  id: number
  title: string
  cover: string
  /** In yuan. */
  saleprice: string
  /** 1: the pack is sent by post. */
  is_express: number | string
}

const BLANK_MATCH = {
  cover: '',
  title: '',
  group: [] as { id: number; title: string; km: number | string }[],
  package: [] as Pack[],
  /** 1: a pack must be chosen to enter. */
  is_match_package: 0 as number | string,
  finish_type: '' as number | string,
  /** The statement that the user must agree to. */
  affirms: '',
  /** 1: the event has its own form to fill in. */
  form_status: 0 as number | string,
  user_regstatus: 0 as number | string,
}

interface Choices {
  /** The chosen group and pack. Stored as ids, as the event's lists may change while the user chooses an address. */
  groupId: number
  packId: number
  addressData?: DeliveryAddress
  /** Data from the event's own form, as the form returned it: only the servers read it. */
  formdata?: unknown
}

const SIGN_UP_PAGE = '/pages/onlineMarathon/completeSign'

/** The user's choices for entering an event. They are kept until the app closes, except for guests. */
function useChoices(matchId: string) {
  const { user_id } = session.vuex_user
  const kept = user_id ? globalData.applyInfoMap : {}
  const key = `${matchId}${user_id}`
  const chosen = usePrivateDraft<Choices>({ groupId: 0, packId: 0, ...kept[key] })
  kept[key] = chosen

  const { navigateBackData } = globalData
  onShow(() => {
    chosen.formdata = navigateBackData[SIGN_UP_PAGE]?.formdata || chosen.formdata
    delete navigateBackData[SIGN_UP_PAGE]
  })
  onUnload(() => delete navigateBackData[SIGN_UP_PAGE])
  return chosen
}

export function useSignUpForm(matchId: string) {
  const { isOnTop } = usePage()
  const ask = async (match_id: string) => parseRecord(await addon.omMatchDetail({ match_id }), BLANK_MATCH)
  const match = useContent(() => ask(matchId))
  const chosen = useChoices(matchId)

  const sellsPacks = computed(() => Number(match.data?.is_match_package) === 1)
  const group = computed(() => match.data?.group.find(({ id }) => id === chosen.groupId))
  const pack = computed(() =>
    sellsPacks.value ? match.data?.package.find(({ id }) => id === chosen.packId) : undefined,
  )
  watch(
    () => match.data,
    data => {
      if (!data) return
      chosen.groupId ||= data.group[0]?.id ?? 0
      chosen.packId ||= data.package[0]?.id ?? 0
      if (chosen.groupId && !group.value) toast('所选的组别已经没有了，请重新选择')
      else if (sellsPacks.value && chosen.packId && !pack.value) toast('所选的套餐已经没有了，请重新选择')
    },
  )
  const price = computed(() => parseFloat(pack.value?.saleprice ?? '') || 0)
  const isPosted = computed(() => Number(pack.value?.is_express) === 1)

  /** Message about what the user still has to do before entering the event; empty if nothing is missing. */
  function missing(hasAgreed: boolean) {
    if (!hasAgreed) return '请阅读并同意《参赛声明》'
    if (!group.value || (sellsPacks.value && !match.data?.package.length)) return '请选择参赛组别'
    if (sellsPacks.value && !pack.value) return '请选择报名套餐'
    return isPosted.value && !chosen.addressData ? '请填写收货地址' : ''
  }

  const isEntered = async (match: string) => Number((await ask(match)).user_regstatus) === 1
  const send = useCreation(() => ({
    where: '我的赛事',
    unique: true,
    by: [matchId],
    async create() {
      // Read before the request, as the user may choose another pack until the reply arrives.
      const isFree = !price.value
      const reply = await addon.commitSign<{ data?: string }>({
        match_id: matchId,
        group_id: group.value?.id,
        package_id: pack.value?.id ?? '',
        type: isFree ? '' : 'alipay',
        price: price.value,
        finish_type: match.data?.finish_type,
        address_id: isPosted.value ? chosen.addressData?.id : undefined,
        custom: chosen.formdata || undefined,
      })
      return { order: reply?.data, isDone: isFree }
    },
    find: async match => ((await isEntered(match)) ? { order: '', isDone: true } : undefined),
  }))

  /** Enters and pays, if there is a price. Returns true once that is done. */
  async function enter() {
    // `checkPrice` loads the event again. Then check the choices again, as the chosen group or pack may be gone.
    if (!(await checkPrice(match, () => price.value)) || missing(true)) return undefined
    if (await checkPaid(`online:${matchId}`)) return true
    const sent = await send()
    if (!sent || sent.isDone) return sent?.isDone
    // Don't open the payment if the user has left the page meanwhile.
    if (!isOnTop()) return undefined
    return payWith('alipay', async () => sent.order, [`online:${matchId}`])
  }

  /** Opens the event's own form, which hands back what was filled in. */
  function fillIn() {
    const { app_url } = endpointConfig
    const data = JSON.stringify({
      match_id: matchId,
      token: session.vuex_token,
      baseUrl: `${app_url || location.origin}/`,
      from: 'APP',
      formdata: chosen.formdata,
    })
    const path = `${app_url}/mls-form/?data=${encodeURIComponent(data)}&timestamp=${Date.now()}`
    showWebPage({ path, title: '填写报名信息' })
  }

  return { match, chosen, sellsPacks, group, pack, price, isPosted, missing, enter, fillIn }
}
