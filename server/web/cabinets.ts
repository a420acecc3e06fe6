import { html, raw } from 'hono/html'
import { renderSVG } from 'uqr'
import { cabinets } from '../world/places/lockers'
import { framed } from './frame'

/** What the screens of the storage cabinets show, for whoever has none at hand. */
export const cabinetScreens = () => {
  const codes = cabinets.map(({ id, name, token }) => {
    const code = renderSVG(`https://quenlo.example/locker?id=${id}&time=${Date.now()}&token=${token}`)
    return html`<h1>${name}</h1>
      ${raw(code)}`
  })
  return framed('存储柜', html`${codes}`)
}
