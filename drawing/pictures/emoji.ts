/*
 * Turns lists of icon names, grouped by paint, into one flat table from image path to picture.
 */
import { duo } from '../icons'
import type { Picture } from '../svg'

/**
 * Each key is the paint handed to `duo`. Names are split at single spaces, so `heart` becomes
 * `/static/emoji/heart.png` in coral.
 */
const names = {
  sun: 'smiley smiley-wink smiley-blank smiley-meh smiley-sad smiley-nervous smiley-x-eyes hands-clapping handshake hands-praying hand-waving thumbs-up thumbs-down trophy medal basketball',
  coral: 'smiley-angry smiley-melting heart confetti gift cake fire',
  blue: 'sunglasses person-simple-run person-simple-bike person-simple-swim soccer-ball volleyball flag-checkered',
  mint: 'person-simple-hike person-simple-tai-chi sneaker-move barbell tennis-ball',
} as const

/** The small pictures that users can put into their messages. */
export const emoji: Record<string, Picture> = Object.fromEntries(
  Object.entries(names).flatMap(([paint, list]) =>
    list.split(' ').map(name => [`/static/emoji/${name}.png`, duo(name, paint as keyof typeof names)]),
  ),
)
