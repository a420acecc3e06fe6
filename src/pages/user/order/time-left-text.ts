/** Text for the time left until `end` (seconds), as "还剩2天0小时5分钟自动关闭订单"; empty from the last minute on. */
export function timeLeftText(end: number, ending: string, now: number) {
  const left = end - Math.floor(now)
  if (!(left >= 60)) return ''
  const [days, hours, minutes] = [left / 86_400, (left / 3600) % 24, (left / 60) % 60].map(Math.floor)
  return `还剩${days ? `${days}天` : ''}${days || hours ? `${hours}小时` : ''}${minutes}${ending}`
}
