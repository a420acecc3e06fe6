import { computed } from 'vue'
import { lastRecharge } from '@/core/order-stages'
import { usePaymentState } from '@/ui/orders/payment-state'
import { useContent } from '@/ui/page/content'

/** A recharge has no number of its own: it is known by the last one before it, and is there once that is another. */
export function useRecharge() {
  const paymentState = usePaymentState()
  const last = useContent(lastRecharge)
  const name = computed(() => `recharge:${last.data ?? ''}` as const)
  return { last, name, payment: computed(() => paymentState(name.value)) }
}
