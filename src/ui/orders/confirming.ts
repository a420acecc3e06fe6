import type { OrderState } from './OrderCard.vue'

/** An order whose payment waits to be confirmed, wherever one is shown. */
export const confirming = {
  text: '付款确认中',
  look: 'sun',
  note: '一般不到一分钟就有结果，请不要重复付款',
} satisfies OrderState & { note: string }
