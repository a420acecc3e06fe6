import 'fake-indexeddb/auto'
import { afterEach, expect, test, vi } from 'vitest'
import { freeFileSpace, deleteOldUnusedFiles } from './file-cleanup'
import { readFile, storeFile } from './files'
import { writeStorage } from './storage'

afterEach(() => vi.useRealTimers())

test('deletes files that are older than a day, unless a stored value still refers to them', async () => {
  vi.useFakeTimers({ now: Date.now() - 2 * 86_400_000, toFake: ['Date'] })
  const video = await storeFile(new Blob(['film']), '深蹲 1/2.mp4')
  const forgotten = await storeFile(new Blob(['photo']), 'photo.jpg')
  vi.useRealTimers()
  const fresh = await storeFile(new Blob(['voice']))
  writeStorage('testList', [{ path: video }])

  await deleteOldUnusedFiles()
  expect(video).toMatch(/^file:\/\/\/kept\/[^/]+\/深蹲_1_2\.mp4$/)
  expect([await readFile(video), await readFile(forgotten), await readFile(fresh)].map(file => !!file)).toEqual([
    true,
    false,
    true,
  ])
})

test('makes room without deleting a file that another tab has just stored', async () => {
  const own = await storeFile(new Blob(['poster']))
  const tab = window.name
  window.name = 'another'
  const picked = await storeFile(new Blob(['photo']))
  window.name = tab

  await freeFileSpace()
  expect([await readFile(own), await readFile(picked)].map(file => !!file)).toEqual([false, true])
})
