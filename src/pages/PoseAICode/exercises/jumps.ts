import { armAngle, armSpreadAngle, both, elbowAngle, hipAngle, isStraight, kneeAngle, mean, type Body } from '../body'
import { leap, rope, swing, type CountingRule } from '../rules'
import type { Exercise } from './exercise'
import { hipsAreLow, ready, straight } from './postures'

const skipping: Exercise = {
  project_id: 1,
  title: '跳绳',
  dankcal: 0.1,
  start: straight,
  rule: rope,
  outline: 'people.png',
  voice: 'jump6',
  voiceTime: 1000,
  growsOn: ['miss', 'arm'],
  soundsLast: true,
}

/** The jump is over: legs together, arms down. */
const landed = (body: Body) => both(body, side => armAngle(side) <= 50 && hipAngle(side) >= 160) && body.whole
const armsUp = (body: Body) => both(body, side => armAngle(side) > 130)

/**
 * A jump counts if the legs go further apart than they are when the user lands. Many users stand with their feet a
 * little apart, and some are recognised in the middle of a jump.
 */
const jumpingJack: CountingRule = start => {
  let together = mean(start, hipAngle)
  return swing({
    arms(body) {
      if (landed(body)) together = Math.max(together, mean(body, hipAngle))
      return armsUp(body) && mean(body, hipAngle) < together - 8
    },
    counts: landed,
    armFirst: true,
  })(start)
}

const squatJump = leap({
  bends: body => hipsAreLow(body, 0.6),
  stretches: body => !hipsAreLow(body, 0.7),
})

const handsTogether = ({ left, right }: Body) =>
  [left, right].every(({ wrist }) => wrist.x > right.shoulder.x && wrist.x < left.shoulder.x)

const armsSpread = (body: Body) =>
  mean(body, elbowAngle) > 140 &&
  (armSpreadAngle(body.right, body.left) + armSpreadAngle(body.left, body.right)) / 2 > 140

export const jumps = {
  jump6: skipping,
  childJump6: { ...skipping, graphic: true },

  jump3: {
    project_id: 2,
    title: '开合跳',
    dankcal: 0.2,
    start: body =>
      both(body, side => armAngle(side) >= 120 && armAngle(side) < 160) && isStraight(body, 'knee') && body.whole,
    rule: jumpingJack,
    outline: 'people2.png',
    voice: 'jump3',
    voiceTime: 1000,
    growsOn: ['miss', 'arm'],
    soundsLast: true,
  },

  jump5: {
    project_id: 4,
    title: '合掌跳',
    dankcal: 0.2,
    start: ({ whole }) => whole,
    rule: swing({
      // Hands that hang together in front of the body are no jump: the legs must be apart, too.
      arms: body => (handsTogether(body) || armsUp(body)) && both(body, side => hipAngle(side) < 170) && !landed(body),
      counts: landed,
      armFirst: true,
    }),
    outline: 'people4.png',
    voice: 'jump5',
    voiceTime: 1000,
    growsOn: ['miss', 'arm'],
    soundsLast: true,
    cheers: true,
  },

  jump7: {
    project_id: 7,
    title: '深蹲跳',
    dankcal: 0.3,
    start: ready,
    rule: squatJump,
    outline: 'p4.png',
    voice: 'jump7',
    voiceTime: 1000,
  },

  leapfrog: {
    project_id: 38,
    title: '蛙跳',
    dankcal: 0.42,
    start: straight,
    rule: squatJump,
    outline: 'people.png',
    voice: 'leapfrog',
    voiceTime: 1000,
  },

  exhibitionJump: {
    project_id: 36,
    title: '展臂大跳',
    dankcal: 0.42,
    start: straight,
    rule: leap({ stretches: body => kneeAngle(body.right) > 170 && armsSpread(body) }),
    outline: 'people.png',
    voice: 'exhibition',
  },
} satisfies Record<string, Exercise>
