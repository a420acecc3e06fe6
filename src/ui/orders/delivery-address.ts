import { emptyAddress, type DeliveryAddress } from '@/core/shop/addresses'
import { shop } from '@/core/api/shop'
import { lookUp } from '@/core/api/look-up'
import { isThere, newest, blankIfRefused, parseRecord } from '@/core/api/records'
import { offerToPageAbove, onReturn, useDraft, usePage } from '@/platform/pages'
import { createdRecord, useCreation } from '@/ui/actions/creation'
import { useContent } from '@/ui/page/content'

const fetchPage = (page: number) =>
  blankIfRefused(shop.addresses({ page }), { data: [emptyAddress], last_page: Infinity })

/** Saves a new address, only once, and returns the record that the servers have of it. */
export const useAddressCreation = () =>
  useCreation((data: DeliveryAddress) => ({
    where: '收货地址',
    create: () => createdRecord(shop.saveAddress<DeliveryAddress>({ data, type: 'add' })),
    find: async () => newest((await fetchPage(1)).data),
  }))

async function findAddress(id: number) {
  for (let page = 1; ; page++) {
    const { data, last_page } = await fetchPage(page)
    const found = data.find(address => Number(address.id) === id)
    if (found) return found
    if (!data.length || page >= last_page) return undefined
  }
}

/**
 * Lets the user choose one of their addresses. Returns a function that opens the list of addresses. In the list, the
 * user may also change or delete the chosen address, so it is loaded again when they return.
 */
export function useAddressChoice(
  chosen: () => DeliveryAddress | undefined,
  choose: (address?: DeliveryAddress) => void,
) {
  const { open } = usePage()
  // The list of addresses calls this with the address that was tapped.
  offerToPageAbove({ getAddressItem: choose })

  async function renew() {
    const shown = chosen()
    if (!shown?.id) return
    const now = await lookUp(() => findAddress(Number(shown.id)))
    if (now && chosen() === shown) choose(now.found)
  }
  void renew()
  onReturn(() => void renew())

  return () => open('/pages/user/address/address', { source: 3 })
}

/**
 * The delivery address of an order: the `usual` one until the user chooses or adds another. If they have none, the form
 * for a new address opens together with the page.
 */
export function useDeliveryAddress(usual: () => Promise<unknown>) {
  const { open } = usePage()
  const chosen = useDraft({ id: 0, isAsked: false }, 'delivery')
  const write = () => void open('/pages/user/address/addressManage', { type: 'newadd' })

  const content = useContent(async (): Promise<DeliveryAddress> => {
    const known = chosen.id ? await blankIfRefused(findAddress(chosen.id), {}) : {}
    const found = isThere(known) ? known : await blankIfRefused(usual(), {})
    if (isThere(found)) return parseRecord(found, emptyAddress)
    if (!chosen.isAsked) write()
    chosen.isAsked = true
    return emptyAddress
  })

  const add = useAddressCreation()
  function choose(id?: number | string) {
    chosen.id = Number(id) || 0
    void content.load()
  }
  offerToPageAbove({
    /** Called by the list of addresses, with the id of the address that was tapped. */
    loadData: choose,
    /** Called by the form for a new address, which stays open until the address is saved. */
    async refreshList(address: DeliveryAddress) {
      const saved = await add(address)
      if (saved) choose(saved.id)
      return !!saved
    },
  })

  return { content, write, pick: () => void open('/pages/user/address/address', { source: 1 }) }
}
