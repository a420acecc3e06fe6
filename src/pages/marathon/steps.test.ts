import { expect, test } from 'vitest'
import { placeOf } from './steps'

test('reads only position and size from a style that the servers send', () => {
  expect(placeOf('position:fixed; left: 75rpx;top:20%;background:url(//a.b/c);width:calc(1px);z-index:9')).toEqual({
    left: 'calc(75 * var(--rpx))',
    top: '20%',
  })
  expect(placeOf(null)).toEqual({})
})
