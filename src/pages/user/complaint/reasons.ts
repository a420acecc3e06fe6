/** What users can report, and why. The servers store the indexes, as `type` and `reason`. */
export const REPORT_TARGETS = ['用户', '商品', '店铺']
export const REPORT_REASONS = [
  '虚假交易',
  '诈骗欺诈',
  '收到空包裹',
  '假冒盗版',
  '泄露信息',
  '违禁物品',
  '未按成交价交易',
  '未按约定时间发货',
  '垃圾营销',
  '涉黄信息',
  '不实信息',
  '人身攻击',
  '违法信息',
  '诈骗信息',
]
