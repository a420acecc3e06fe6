/** What is left until a moment (both in seconds): "还剩2天0小时5分钟自动关闭订单"; nothing in its last minute and after it. */
export function deadline(end: number, ending: string, now: number) {
  const left = end - Math.floor(now)
  if (!(left >= 60)) return ''
  const [days, hours, minutes] = [left / 86_400, (left / 3600) % 24, (left / 60) % 60].map(Math.floor)
  return `还剩${days ? `${days}天` : ''}${days || hours ? `${hours}小时` : ''}${minutes}${ending}`
}
