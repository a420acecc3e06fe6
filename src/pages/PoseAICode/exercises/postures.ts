import { armRaise, both, getAngle, isStraight, kneeAngle, type Body } from '../body'

/** Both limits included. */
export const within = (angle: number, from: number, to: number) => angle >= from && angle <= to

export const straight = (body: Body) => isStraight(body, 'ankle') && body.whole

export const armsLevel = (body: Body) => both(body, side => within(armRaise(side), 70, 110)) && body.whole

/** On the back, the feet on the floor; the head is to the right of who looks at the screen. */
export const liesWithKneesBent = (body: Body) =>
  both(body, side => within(kneeAngle(side), 60, 130)) && getAngle(body) > 80 && getAngle(body) < 100
