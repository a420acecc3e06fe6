import { PEOPLE } from '../people'
import { field, figure } from '../scene'
import { drawing } from '../svg'

const { zhe, ye, qing, gu } = PEOPLE

/** Draws a person for the blue head of the sport tab, where there is room below the text. */
const sporting = (x: number, size: number, who: Parameters<typeof figure>[3]) =>
  drawing(340, 290, figure(x, 274, size, who))

/** The pictures on the blue heads of the tab pages. They are transparent: the class `field` adds the blue gradient. */
export const fields = {
  '/static/field/signin.svg': field({
    width: 375,
    height: 388,
    bend: { x: 230, y: 1210, radius: 776, lane: 29 },
    city: 254,
    people: [
      { pose: 'jog', x: 72, y: 314, size: 130, ...qing },
      { pose: 'run', x: 306, y: 312, size: 132, ...ye },
      { pose: 'sprint', x: 184, y: 340, size: 166, ...zhe },
    ],
  }),
  '/static/field/home.svg': field({
    width: 375,
    height: 372,
    bend: { x: 440, y: 560, radius: 210, lane: 40, lanes: 6 },
  }),
  '/static/field/sport.svg': field({
    width: 375,
    height: 620,
    bend: { x: 500, y: 1010, radius: 404 },
  }),
  '/static/field/run.svg': sporting(178, 318, { pose: 'sprint', ...zhe }),
  '/static/field/walk.svg': sporting(172, 260, { pose: 'walk', ...ye }),
  '/static/field/ride.svg': sporting(158, 250, { pose: 'ride', ...gu }),
  '/static/field/train.svg': sporting(152, 250, { pose: 'squat', ...qing, joints: true }),
  '/static/field/feed.svg': field({
    width: 375,
    height: 150,
    bend: { x: 420, y: 330, radius: 150, lane: 34, lanes: 6 },
  }),
  // The background of a run in the feed. The runner is a separate picture.
  '/static/field/post.svg': field({
    width: 343,
    height: 116,
    bend: { x: 330, y: 210, radius: 84, lane: 20, lanes: 5 },
  }),
  '/static/field/medals.svg': field({
    width: 375,
    height: 250,
    bend: { x: 240, y: 330, radius: 110, lane: 36, lanes: 5 },
  }),
  '/static/field/my.svg': field({
    width: 375,
    height: 280,
    bend: { x: 380, y: 400, radius: 132, lane: 22, lanes: 4 },
    people: [{ pose: 'jog', x: 320, y: 233, size: 92, ...qing }],
  }),
}
