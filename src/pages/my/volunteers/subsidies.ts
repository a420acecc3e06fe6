export interface Subsidy {
  id: number
  happen_date: string
  type_text: string
  amount: number | string
  voucher_img: string
  voucher_img_text: string
  content: string
  createtime: string
  /** State of the claim: 1 can be withdrawn, 2 granted, 3 refused, 4 withdrawn. */
  status: number | string
  status_text: string
}

/** Kinds of expenses. The servers number them from 1. */
export const SUBSIDY_KINDS = ['交通费', '餐费', '其他']
