import { expect, test } from 'vitest'
import { routes } from './routes'

test('every page file stands where a route or a sub-window looks for it', () => {
  const files = Object.keys(import.meta.glob(['/src/{pages,ui-kit}/**/*.vue', '!**/parts/**']))
  const named = routes.flatMap(({ path, file, style }) => [
    file ?? path,
    ...(style.subWindows ?? []).map(row => row.path),
  ])
  expect(files.map(file => file.slice('/src/'.length, -'.vue'.length)).filter(path => !named.includes(path))).toEqual(
    [],
  )
})

test('no two pages share a route', () => {
  expect(new Set(routes.map(route => route.path)).size).toBe(routes.length)
})
