import { readFileSync } from 'node:fs'
import { scene } from '../drawing/scene'
import type { Poster } from './data/content'
import { signUpStateOf } from './data/events/events'

const TEXT_FONTS = "-apple-system,'PingFang SC','HarmonyOS Sans SC',MiSans,'Noto Sans CJK SC',sans-serif"

/** The app's font for digits. A picture can't load a font, so each poster contains this one. */
const FIGURES_FONT = readFileSync(new URL('../src/ui/theme/figures-bold-italic.woff2', import.meta.url), 'base64')

const words = (text: string, size: number, x: number, y: number, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="#fff" ${more}>${text}</text>`

/** Draws a poster with its text: one line below the other, centred vertically. */
export function drawPoster({ scene: description, title, event, figure, line }: Poster): string {
  const isLarge = description.height > 140
  const rows: [height: number, draw: (top: number) => string][] = []
  if (!isLarge && event && signUpStateOf(event) === 'open')
    rows.push([
      24,
      top =>
        `<rect x="16" y="${top}" width="50" height="20" rx="6" fill="#ffd233"/>` +
        `<text x="23" y="${top + 14.5}" font-size="12" font-weight="700" fill="#0e1c3f">报名中</text>`,
    ])
  rows.push([isLarge ? 32 : 28, top => words(title, isLarge ? 21 : 18, 16, top + 20, 'font-weight="700"')])
  if (figure) {
    const [value, unit] = figure
    rows.push([
      54,
      top =>
        `<text x="16" y="${top + 42}" fill="#fff"><tspan font-family="Figures" font-size="46" font-weight="700"` +
        ` font-style="italic">${value}</tspan><tspan dx="5" font-size="15" font-weight="700">${unit}</tspan></text>`,
    ])
  }
  rows.push([18, top => words(line, 13, 16, top + 14)])

  let top = (description.height - rows.reduce((sum, [height]) => sum + height, 0)) / 2
  const drawn = rows.map(([height, draw]) => {
    top += height
    return draw(top - height)
  })
  const font = `<style>@font-face{font-family:Figures;font-weight:700;font-style:italic;src:url(data:font/woff2;base64,${FIGURES_FONT})}</style>`
  return scene(description).svg.replace('</svg>', `${font}<g font-family="${TEXT_FONTS}">${drawn.join('')}</g></svg>`)
}
