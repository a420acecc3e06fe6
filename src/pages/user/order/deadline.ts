/** What is left until a moment (seconds): "还剩2天0小时5分钟自动关闭订单"; nothing in its last minute and after it. */
export function deadline(end: number, ending: string, now = Math.floor(Date.now() / 1000)) {
  const left = end - now
  if (!(left >= 60)) return ''
  const [days, hours, minutes] = [left / 86_400, (left / 3600) % 24, (left / 60) % 60].map(Math.floor)
  return `还剩${days ? `${days}天` : ''}${days || hours ? `${hours}小时` : ''}${minutes}${ending}`
}
