import { expect, test } from 'vitest'
import { kindOf } from './album'

test('a camera may write the end of a name in capitals', () => {
  expect(['JPG', 'png', 'Mp4', 'txt'].map(kindOf)).toEqual(['picture', 'picture', 'video', undefined])
})
