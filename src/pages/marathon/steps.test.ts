import { expect, test } from 'vitest'
import { positionStyle } from './steps'

test('uses only the position and size from the CSS that the servers send', () => {
  expect(
    positionStyle('position:fixed; left: 75rpx;top:20%;background:url(//a.b/c);width:calc(1px);z-index:9'),
  ).toEqual({
    left: 'calc(75 * var(--rpx))',
    top: '20%',
  })
  expect(positionStyle(null)).toEqual({})
})
