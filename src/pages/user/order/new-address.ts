import { busy, toast } from '@/platform/dialogs'
import { offerToPageAbove } from '@/platform/pages'

/** For a list of orders: the address that is chosen on the page above is where the order goes now. */
export function takeNewAddress(send: (order: string, address: number) => Promise<unknown>, renew: () => void) {
  offerToPageAbove({
    async refreshList(address: number, order: string) {
      const done = busy('正在提交新地址')
      try {
        await send(order, address)
        toast('地址修改成功')
      } finally {
        done()
        renew()
      }
    },
  })
}
