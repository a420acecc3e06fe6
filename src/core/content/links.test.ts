import { expect, test } from 'vitest'
import { cdnurl } from './links'
import { setSession } from '../session/session'

test.each([
  ['/uploads/a.png', 'https://pictures.example/uploads/a.png'],
  ['//other.example/a.png', '//other.example/a.png'],
  ['https://other.example/a.png', 'https://other.example/a.png'],
  ['data:image/png;base64,', 'data:image/png;base64,'],
])('loads the picture %s from the address %s', (path, address) => {
  setSession('vuex_config', { upload: { cdnurl: 'https://pictures.example' } })
  expect(cdnurl(path)).toBe(address)
})
