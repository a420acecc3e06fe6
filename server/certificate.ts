import { html, raw } from 'hono/html'
import { drawPhoto } from '../drawing/photo'
import { dayOf } from './world/dates'
import { entries, type Entry } from './world/entries'
import { personOf } from './world/people'

const TEXT = "-apple-system,'PingFang SC','HarmonyOS Sans SC',MiSans,'Noto Sans CJK SC',sans-serif"

const clock = (seconds: number) => new Date(seconds * 1000).toISOString().slice(11, 19)

/** A picture inside a picture. */
const placed = (name: string, x: number, y: number, width: number, height: number) =>
  raw(
    drawPhoto(name).replace(
      /<svg[^>]*?(viewBox="[^"]*")[^>]*>/,
      `<svg x="${x}" y="${y}" width="${width}" height="${height}" $1 preserveAspectRatio="xMidYMid slice">`,
    ),
  )

/** What the city gives to those who finish, 750 by 1060. */
export function drawCertificate(id: number) {
  const entry = entries.find(entry => entry.id === id)
  return entry?.result?.isFinished ? draw(entry, entry.result) : undefined
}

function draw({ event, group, person, number }: Entry, { seconds, time }: NonNullable<Entry['result']>) {
  const { identity, nickname } = personOf(person) ?? { nickname: '已注销' }
  return html`<svg
    xmlns="http://www.w3.org/2000/svg"
    width="750"
    height="1060"
    viewBox="0 0 750 1060"
    font-family="${TEXT}"
    text-anchor="middle"
    fill="#0e1c3f"
  >
    <rect width="750" height="1060" fill="#fff" />
    ${placed(`${event.photo}-wide`, 0, 0, 750, 400)} ${placed('medal-trophy-sun', 295, 320, 160, 160)}
    <text x="375" y="560" font-size="50" font-weight="700" letter-spacing="12">完赛证书</text>
    <text x="375" y="650" font-size="44" font-weight="700" fill="#165fe8">${identity?.realname ?? nickname}</text>
    <text x="375" y="710" font-size="26" fill="#56627f">完成了${event.title}</text>
    <text x="375" y="830" font-size="84" font-weight="700" font-style="italic">${clock(seconds)}</text>
    <text x="375" y="885" font-size="26" fill="#56627f">${group.title} · 号码 ${number}</text>
    <text x="375" y="985" font-size="24" fill="#56627f">Quenlo市体育局 ${dayOf(time)}</text>
  </svg>`.toString()
}
