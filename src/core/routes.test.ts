import { expect, test } from 'vitest'
import { routes } from './routes'

test('every route and sub-window has its file, and every file is theirs', () => {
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
