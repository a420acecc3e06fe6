import { expect, test } from 'vitest'
import { servicesOf } from './services'

const B = '场地预定45元起'
const T = '支持在线预定门票'

test.each([
  ['tickets after two sports and courts', 2, 1, 1, 0, `1 2 ${B}`, T],
  ['none after two sports and tickets', 2, 0, 1, 0, `1 2 ${T}`, ''],
  ['tickets after courts without any sport', 0, 1, 1, 0, B, T],
  ['all after three sports', 3, 1, 0, 0, '1 2 3', B],
  ['none after six sports alone', 6, 0, 0, 0, '1 2 3 4 5 6', ''],
  ['all after seven sports, and the seventh sport', 7, 1, 1, 0, '1 2 3 4 5 6', `7 ${B} ${T}`],
  ['none if the venue is free', 2, 1, 1, 1, '1 2', ''],
])("hides a venue's services until they are unfolded: %s", (_, sports, is_ball, is_ticket, book_method, seen, more) => {
  const tagname = Array.from({ length: sports }, (_, at) => ({ title: `${at + 1}` }))
  const row = { id: 1, cid: 1, cover: '', title: '', distance: 0, address: '', isbook: 1, ball_minprice: 45 }
  const shown = servicesOf({ ...row, tagname, is_ball, is_ticket, book_method })
  const words = (list: { text: string }[]) => list.map(({ text }) => text).join(' ')
  expect([words(shown.seen), words(shown.more)]).toEqual([seen, more])
})
