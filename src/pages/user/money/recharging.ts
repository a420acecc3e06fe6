import { computed } from 'vue'
import { lastRecharge } from '@/core/order-stages'
import { usePaymentState } from '@/ui/orders/payment-state'
import { useContent } from '@/ui/page/content'

/**
 * Follows the payment of a recharge. As it has no id yet, it is named by the latest one before it, and has arrived once
 * there is a newer one.
 */
export function useRecharge() {
  const paymentState = usePaymentState()
  const last = useContent(lastRecharge)
  const name = computed(() => `recharge:${last.data ?? ''}` as const)
  return { last, name, payment: computed(() => paymentState(name.value)) }
}
