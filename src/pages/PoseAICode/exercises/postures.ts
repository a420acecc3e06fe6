import { both, getAngle, isStraight, kneeAngle, mean, trunkHeight, type Body } from '../body'

/** Whether an angle lies between two limits, or equals one of them. */
export const within = (angle: number, from: number, to: number) => angle >= from && angle <= to

export const straight = (body: Body) => isStraight(body, 'ankle') && body.whole

/**
 * The posture before squats: the hands are about as high as the shoulders, or higher. Unlike the angle of the arms, that
 * is the same from everywhere: arms that point at the phone look short and may seem to hang down.
 */
export const ready = (body: Body) =>
  both(body, ({ shoulder, wrist }) => wrist.y - shoulder.y < 0.4 * trunkHeight(body)) && body.whole

/**
 * Whether the hips are less than this share of a shin above the knees: the share is about 1 while the user stands, and 0
 * in a deep squat. Unlike the angle of the knees, it is the same from the front as from the side. If the phone is on the
 * floor, close to the user, the thighs look short: the share is then only about 0.75 while the user stands.
 */
export const hipsAreLow = (body: Body, share: number) =>
  mean(body, ({ hip, knee }) => knee.y - hip.y) < share * mean(body, ({ knee, ankle }) => ankle.y - knee.y)

/**
 * How the trunk slopes, in degrees, while the phone lies on its side: 0 if the user sits or stands, 90 if the trunk is
 * level, and more if the hip is higher than the shoulders. The head may be on either side.
 */
export const trunkSlope = (body: Body) => Math.abs(getAngle(body) - 180)

/**
 * Whether the user lies on the back with bent knees. The knees must be above the hips, unlike those of a user who bends
 * down or is on hands and knees. As the phone lies on its side, x grows downwards.
 */
export const liesWithKneesBent = (body: Body) =>
  both(body, side => kneeAngle(side) <= 130 && side.knee.x < side.hip.x) &&
  trunkSlope(body) > 80 &&
  trunkSlope(body) < 100
