/** How many kilometres the user has run, walked and cycled outdoors. */
export interface Totals {
  run_distance: number
  foot_distance: number
  cycling_distance: number
}

export interface WorkoutKind {
  name: '跑步' | '徒步' | '骑行'
  /** The server's number for this kind of workout. */
  plate: number
  countsSteps: boolean
  /** Recording that is played when the workout begins. */
  prompt: string
  total: keyof Totals
  /** The third GPS dot is lit if the accuracy is at least this good, in metres. */
  sharp: number
  icon: string
  picture: string
}

export const WORKOUT_KINDS: WorkoutKind[] = [
  {
    name: '跑步',
    plate: 2,
    countsSteps: true,
    prompt: 'startRunning.wav',
    total: 'run_distance',
    sharp: 100,
    icon: '/static/SportsRoute/man.png',
    picture: '/static/field/run.svg',
  },
  {
    name: '徒步',
    plate: 3,
    countsSteps: true,
    prompt: 'startWalking.wav',
    total: 'foot_distance',
    sharp: 80,
    icon: '/static/SportsRoute/foot.png',
    picture: '/static/field/walk.svg',
  },
  {
    name: '骑行',
    plate: 4,
    countsSteps: false,
    prompt: 'startRiding.wav',
    total: 'cycling_distance',
    sharp: 80,
    icon: '/static/SportsRoute/qixing.png',
    picture: '/static/field/ride.svg',
  },
]
