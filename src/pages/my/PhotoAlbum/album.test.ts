import { expect, test } from 'vitest'
import { kindOf } from './album'

test('recognises pictures and videos by their file extension, also in capitals', () => {
  expect(['JPG', 'png', 'Mp4', 'txt'].map(kindOf)).toEqual(['picture', 'picture', 'video', undefined])
})
