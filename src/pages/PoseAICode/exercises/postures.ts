import { armRaise, both, getAngle, isStraight, kneeAngle, type Body } from '../body'

/** Whether an angle lies between two limits, or equals one of them. */
export const within = (angle: number, from: number, to: number) => angle >= from && angle <= to

export const straight = (body: Body) => isStraight(body, 'ankle') && body.whole

export const armsLevel = (body: Body) => both(body, side => within(armRaise(side), 70, 110)) && body.whole

/**
 * Whether the user lies on the back, feet on the floor. The phone lies on its side: the head is at the right of its
 * screen.
 */
export const liesWithKneesBent = (body: Body) =>
  both(body, side => within(kneeAngle(side), 60, 130)) && getAngle(body) > 80 && getAngle(body) < 100
