import { expect, test } from 'vitest'
import { sizeText } from './size-text'

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.00 KB'],
  [1024 ** 2 - 1, '1024.00 KB'],
  [1024 ** 2, '1.00 MB'],
  [3 * 1024 ** 4, '3072.00 GB'],
])('shows %i bytes as %s', (bytes, text) => expect(sizeText(bytes)).toBe(text))
