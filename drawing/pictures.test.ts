// @vitest-environment node
import { readdirSync } from 'node:fs'
import { Resvg } from '@resvg/resvg-js'
import { expect, it } from 'vitest'
import { drawPhoto } from './photo'
import { PICTURES } from './pictures'

const sources = import.meta.glob<string>(['../src/**/*.{vue,ts,css}', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

const files = readdirSync('public/static', { encoding: 'utf8', recursive: true })
const there = [...Object.keys(PICTURES), ...files.map(file => `/static/${file.replaceAll('\\', '/')}`)]

/** Whether a file exists. For a path with a variable, such as `/static/weatherIcon/W${code}.png`, one match will do. */
function isThere(name: string) {
  const [before, ...after] = name.split(/\$\{[^}]*\}/)
  if (!after.length) return there.includes(name)
  return there.some(path => path.startsWith(before!) && path.endsWith(after.at(-1)!))
}

it('provides every picture and sound that the code of the app refers to', () => {
  const missing = Object.entries(sources).flatMap(([file, text]) => {
    const named = text.match(/\/static\/([\w/.@-]|\$\{[^}]*\})+\.[a-z0-9]{3,5}\b/g) ?? []
    return named.filter(name => !isThere(name)).map(name => `${file}: ${name}`)
  })
  expect(missing).toEqual([])
})

it('leaves no picture blank', () => {
  // Whether a picture shows nothing. Its styles are left out, as they only animate it.
  const isBlank = (svg: string) =>
    !new Resvg(svg.replace(/<style>.*?<\/style>/, ''), {
      fitTo: { mode: 'width', value: 120 },
      font: { loadSystemFonts: false },
    })
      .render()
      .pixels.some(channel => channel > 0)
  const blank = Object.entries(PICTURES).filter(([, { svg, frames = [svg] }]) => frames.some(isBlank))
  expect(blank.map(([path]) => path)).toEqual([])
})

it('draws the same sample photo if the words in its name are in another order', () => {
  const photo = 'river-dawn-jog-zhe-3'
  expect(drawPhoto(photo)).toBe(drawPhoto('zhe-3-jog-dawn-river'))
  expect(drawPhoto(photo)).not.toBe(drawPhoto('river-dawn-jog-man-3'))
  expect(() => drawPhoto('river-noon')).toThrow('noon')
})
