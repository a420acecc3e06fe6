import { html, raw } from 'hono/html'
import { renderSVG } from 'uqr'
import { cabinets } from '../data/places/lockers'
import { races } from '../data/raceday/races'
import { materials } from '../data/raceday/stock'
import { supplyPoints } from '../data/raceday/supplies'
import { pageLayout } from './layout'

/** A page of QR codes that hang somewhere in the city, so that they can be scanned without going there. */
const codePage = (title: string, codes: { name: string; text: string }[]) =>
  pageLayout(
    title,
    html`${codes.map(
      ({ name, text }) =>
        html`<h1>${name}</h1>
          <div style="max-width: 320px">${raw(renderSVG(text))}</div>`,
    )}`,
  )

export const cabinetScreens = () =>
  codePage(
    '存储柜',
    cabinets.map(({ id, name, token }) => ({
      name,
      text: `https://quenlo.example/locker?id=${id}&time=${Date.now()}&token=${token}`,
    })),
  )

/** The codes at a race: on boxes of goods, at supply points, and at the desk where runners leave their bags. */
export const raceSigns = () =>
  codePage('赛事现场', [
    ...materials.map(({ id, title }) => ({ name: `物资：${title}`, text: id })),
    ...supplyPoints.map(({ id, title }) => ({ name: title, text: `${id}-${title}` })),
    ...races.map(({ event }) => ({ name: `存包区：${event.title}`, text: `deposit-${event.id}` })),
  ])
