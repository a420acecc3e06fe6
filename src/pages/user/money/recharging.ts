import { computed } from 'vue'
import { fetchLastRechargeId } from '@/core/orders/order-stages'
import { usePaymentState } from '@/ui/orders/payment-state'
import { useContent } from '@/ui/page/content'

/**
 * Follows the payment of a recharge. The recharge has no id until the payment has arrived, so the payment is stored
 * under the id of the recharge before it.
 */
export function useRecharge() {
  const paymentState = usePaymentState()
  const last = useContent(fetchLastRechargeId)
  const name = computed(() => `recharge:${last.data ?? ''}` as const)
  return { last, name, payment: computed(() => paymentState(name.value)) }
}
