import type { FrontPose } from '../front'
import { control } from '../marks'
import { outline, type Frame } from '../outline'
import type { Picture } from '../svg'

// How to stand before the camera. The phone stands upright, or lies on its side for the floor.
const upright: Frame = { width: 400, height: 620, scale: 4.2, hip: [200, 310] }
const onItsSide: Frame = { width: 425, height: 740, scale: 5.6, hip: [212, 330], turned: true }

const both = (upper: number, lower: number): FrontPose['arms'] => [
  [upper, lower],
  [upper, lower],
]
const still = both(4, 2)

export const exercises: Record<string, Picture> = {
  '/static/AI/back-icon.png': control('arrow-u-up-left-bold', '#0e1c3f99', 90),
  '/static/AI/people.png': outline({ arms: both(16, 8), legs: still }, upright),
  '/static/AI/people2.png': outline({ arms: both(135, 135), legs: still }, upright),
  '/static/AI/people4.png': outline({ arms: both(155, 215), legs: still }, upright),
  // From the side, arms held out, one step ahead: the start of squats and kicks
  '/static/AI/p4.png': outline(
    { lean: 4, head: 4, farArm: [90, 90], nearArm: [90, 90], farLeg: [2, 0, 90], nearLeg: [12, 4, 90] },
    { ...upright, hip: [170, 310] },
  ),
  '/static/AI/bi.png': outline(
    {
      arms: both(90, 90),
      legs: [
        [4, 2],
        [50, -40],
      ],
    },
    upright,
  ),
  // Fingers to the toes
  '/static/AI/4115.png': outline(
    { lean: 128, head: 150, farArm: [4, 2], nearArm: [0, -4], farLeg: [2, -2, 90], nearLeg: [-2, -4, 90] },
    { ...upright, scale: 5.4, hip: [150, 280] },
  ),
  // On the back, knees bent
  '/static/AI/people6.png': outline(
    { lean: -88, head: -88, farArm: [74, 84], nearArm: [80, 88], farLeg: [134, 26, 90], nearLeg: [128, 22, 90] },
    { ...onItsSide, hip: [180, 330], mirrored: true },
  ),
  // On the forearms
  '/static/AI/people5.png': outline(
    { lean: 84, head: 74, farArm: [-4, 88], nearArm: [0, 90], farLeg: [-80, -82, 2], nearLeg: [-78, -80, 4] },
    { ...onItsSide, hip: [212, 380] },
  ),
  // On the hands
  '/static/AI/4113.png': outline(
    { lean: 72, head: 66, farArm: [8, 10], nearArm: [10, 8], farLeg: [-70, -72, 12], nearLeg: [-68, -70, 14] },
    { ...onItsSide, hip: [200, 375] },
  ),
  // Sitting, hands to the feet
  '/static/AI/people7.png': outline(
    { lean: 48, head: 56, farArm: [72, 76], nearArm: [68, 74], farLeg: [90, 90, 170], nearLeg: [88, 90, 168] },
    { ...onItsSide, scale: 7, hip: [140, 240] },
  ),
}
