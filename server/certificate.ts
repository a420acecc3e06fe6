import { html, raw } from 'hono/html'
import { figures } from '../drawing/figures'
import { award, finisher } from '../drawing/honours'
import { logo } from '../drawing/logo'
import { personBy } from '../drawing/people'
import { blueField } from '../drawing/scene'
import { box, seededRandom, nested, PAINT, type Picture } from '../drawing/svg'
import { dayOf, durationText } from './data/dates'
import { entries, signedUpVolunteers, type Entry } from './data/events/entries'
import { personOf, realNameOf } from './data/people/people'
import { paceText } from './data/training/workouts'

const TEXT_FONTS = "-apple-system,'PingFang SC','HarmonyOS Sans SC',MiSans,'Noto Sans CJK SC',sans-serif"
const [WIDTH, HEIGHT] = [686, 1220]

/** Returns a time such as 57:51 or 1:52:36. */
const clock = (seconds: number) => durationText(seconds).replace(/^0(0:)?/, '')

/** Draws a runner's certificate, in the shape of a phone's screen. Undefined unless the runner has finished. */
export function drawCertificate(id: number) {
  const entry = entries.find(entry => entry.id === id)
  return entry?.result?.isFinished ? draw(entry, entry.result) : undefined
}

/** Confetti on both sides of the medal, but never over text. */
function confetti(seed: number) {
  const chance = seededRandom(seed)
  const paints = ['#fff', PAINT.sun, PAINT.cyan, '#ff9b8f']
  return Array.from({ length: 16 }, (_, at) => {
    const x = (at % 2 ? 552 : 30) + chance() * 90
    const paper = box(0, 0, 13, 26, paints[Math.floor(chance() * 4)]!)
    return `<g transform="translate(${x.toFixed()} ${(60 + at * 30).toFixed()}) skewX(-12)">${paper}</g>`
  }).join('')
}

type Markup = ReturnType<typeof html>

/** Draws a certificate: what was won, then the text, and at the bottom its owner, who jumps for joy. */
function sheet(id: number, person: number, won: Picture, say: (name: string) => Markup) {
  const [, look = ''] = /avatar-(\w+)/.exec(personOf(person)?.avatar ?? '') ?? []
  const ground = blueField({
    width: WIDTH,
    height: HEIGHT,
    bend: { x: 740, y: 1330, radius: 150, lane: 62, lanes: 4 },
    people: [{ ...personBy(look), pose: 'jump', x: 566, y: 1164, size: 230 }],
  })
  return html`<svg
    xmlns="http://www.w3.org/2000/svg"
    width="${WIDTH}"
    height="${HEIGHT}"
    viewBox="0 0 ${WIDTH} ${HEIGHT}"
    font-family="${TEXT_FONTS}"
    fill="#fff"
  >
    ${raw(nested(ground, 0, 0))} ${raw(confetti(id))} ${raw(nested(won, 93, 0))} ${say(realNameOf(person))}
    <text x="116" y="1148" font-size="30" font-weight="700">Quenlo体育</text>
    ${raw(nested(logo(56), 48, 1110))}
  </svg>`.toString()
}

const draw = ({ id, event, group, person }: Entry, { seconds, kilometres, time }: NonNullable<Entry['result']>) =>
  sheet(
    id,
    person,
    finisher(String(group.kilometres ?? event.distance ?? ''), 500),
    name => html`
      <g text-anchor="middle">
        <text x="343" y="618" font-size="64" font-weight="700">${name}</text>
        <text x="343" y="676" font-size="30">${event.title} ${group.title}</text>
      </g>
      ${raw(figures(clock(seconds), 343, 786, 176, '#fff'))}
      <g font-size="30">
        <text x="48" y="946">
          平均配速
          <tspan font-weight="700">${paceText(kilometres, seconds).replace('’', "'")}&quot;</tspan>
        </text>
        <text x="48" y="1000">
          完赛日期
          <tspan font-weight="700">${dayOf(time)}</tspan>
        </text>
      </g>
    `,
  )

/** Draws a volunteer's certificate. An unknown id gives a sample without a name. */
export function drawVolunteerCertificate(id: number) {
  const volunteer = signedUpVolunteers.find(volunteer => volunteer.id === id)
  const { event, person = 0 } = volunteer ?? {}
  return sheet(
    id,
    person,
    award('hand-heart', 'coral', 500),
    name => html`
      <g text-anchor="middle">
        <text x="343" y="640" font-size="64" font-weight="700">${volunteer ? name : '志愿者证书'}</text>
        <text x="343" y="704" font-size="30">${event?.title ?? '赛事名称'}</text>
        <text x="343" y="800" font-size="40">感谢您的志愿服务</text>
      </g>
      <text x="48" y="1000" font-size="30">${event ? dayOf(event.start) : ''}</text>
    `,
  )
}
