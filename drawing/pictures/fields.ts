import { PEOPLE } from '../people'
import { field } from '../scene'

const { zhe, ye, qing } = PEOPLE

/** What lies on the blue heads of the tab pages: transparent, over the gradient of the class `field`. */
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
    people: [{ pose: 'sprint', x: 196, y: 572, size: 318, ...zhe }],
  }),
  '/static/field/feed.svg': field({
    width: 375,
    height: 150,
    bend: { x: 420, y: 330, radius: 150, lane: 34, lanes: 6 },
  }),
  '/static/field/my.svg': field({
    width: 375,
    height: 280,
    bend: { x: 380, y: 400, radius: 132, lane: 22, lanes: 4 },
    people: [{ pose: 'jog', x: 320, y: 233, size: 92, ...qing }],
  }),
}
