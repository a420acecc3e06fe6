import { expect, test } from 'vitest'
import { splitAtEmoji } from './emoji'

test.each([
  ['明早跑？[跑步][微笑]', ['明早跑？', '/static/emoji/person-simple-run.png', '/static/emoji/smiley.png']],
  ['a[1] <b>[微笑', ['a', '[1]', ' <b>[微笑']],
  ['[[赞]]', ['[', '/static/emoji/thumbs-up.png', ']']],
  ['', []],
])('splits a text into words and emoji: "%s"', (text, pieces) => {
  expect(splitAtEmoji(text).map(({ icon, words }) => icon ?? words)).toEqual(pieces)
})
