import { readdirSync, readFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { expect, test } from 'vitest'
import { resolveTarget, setRoutes } from '@/platform/pages'
import { routes } from './routes'

test('every page in routes.ts has a file, and every page file is named in routes.ts', () => {
  const files = Object.keys(import.meta.glob(['/src/{pages,ui-kit}/**/*.vue', '!**/parts/**']))
  const named = routes.flatMap(({ path, file, style }) => [
    file ?? path,
    ...(style.subWindows ?? []).map(row => row.path),
  ])
  expect(files.map(file => file.slice('/src/'.length, -'.vue'.length)).sort()).toEqual([...new Set(named)].sort())
})

test('no two pages share a route', () => {
  expect(new Set(routes.map(route => route.path)).size).toBe(routes.length)
})

test('every page address in the source code leads to an existing page', () => {
  setRoutes(routes)
  const folders = new Set(routes.map(({ path }) => dirname(path)))
  /** The page that a file belongs to: parts of a page are in folders below it. */
  const pageOf = (file: string): string => (file === '.' || folders.has(dirname(file)) ? file : pageOf(dirname(file)))
  const named = /(?<!from |import |import\()['"`]((?:(?:\.\.?\/)+|\/pages\/)[\w/-]+)['"`?]/g
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter(file => /(?<!\.test)\.(ts|vue)$/.test(file))
    .map(file => file.replaceAll('\\', '/'))
  const lost = files.flatMap(file =>
    [...readFileSync(`src/${file}`, 'utf8').matchAll(named)]
      .filter(([, address]) => !resolveTarget(address!, pageOf(file)))
      .map(([, address]) => `${file}: ${address}`),
  )
  expect(lost).toEqual([])
})
