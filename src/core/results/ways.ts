import { toast } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { v1 } from '../api/v1'
import { Refusal } from '../failures'
import { listOf, orBlank, take, takeList } from '../records'
import { uploadTo } from '../uploads'

/** What the servers answer where days are counted. */
export interface Saved {
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
}

/** What the training's page says of a result. */
export type Told = Record<string, string | undefined>

interface Way {
  /** Its film has to be there before it. */
  isFilmed?: true
  /** Whether it is to be saved at all. */
  isWanted?(told: Told): Promise<boolean>
  save(told: Told): Promise<Saved | null | undefined>
  /** Figures of the user's that are others once the result has arrived: one whose reply got lost is not sent twice. */
  mark(told: Told): Promise<unknown>
  /** Whether it is this result that has made them others. */
  isSeen?(before: Sums, now: Sums, told: Told): boolean
  /** What the user is told when all went well. */
  words?: string
  /** It counts for the day on which it arrives. */
  isOfToday?(told: Told): boolean
  /** Where it goes instead when this is refused for good. */
  instead?: 'history'
}

/** What somebody's efforts come to. */
interface Sums {
  heats: number
  timenum: number
  /** How many of the latest are called the same. */
  alike?: number
}

interface Figures {
  number: number
  duration: number | string
}

const secondsOf = ({ time = '0:0' }: Told) => {
  const [minutes, seconds] = time.split(':').map(Number)
  return 60 * minutes + seconds
}

/** What the endpoints of meetings and challenges are told alike. */
const figuresOf = (told: Told) => ({
  activity_id: told.active_id,
  project_id: told.project_id,
  number: told.num,
  duration: secondsOf(told),
  status: told.status,
  project_name: told.name,
  calories: told.kcal,
})

/** Nothing before the first. */
async function sumsOf(plate_type: number): Promise<Sums> {
  const [sums = { heats: 0, timenum: 0 }] = await listOf(v1.mySportData<Sums[]>({ datetype: 0, plate_type }), {
    heats: 0,
    timenum: 0,
  })
  return sums
}
/** What the user's runs come to. */
export const runTotals = () => sumsOf(2)

/** Other efforts may have arrived meanwhile, from another phone, too: they have burnt something else. */
const hasBurnt = (before: Sums, now: Sums, kcal?: string) =>
  Math.abs(now.heats - before.heats - Number(kcal)) <= 1 || (now.alike ?? 0) > (before.alike ?? 0)

/** The same of what was trained before the camera; sums in whole minutes don't tell a short one, the history does. */
async function trainings({ name = '' }: Told) {
  const [totals, { data: days }] = await Promise.all([
    sumsOf(1),
    orBlank(v1.historyData({ datetype: 0, limit: 2, page: 1 }), {
      data: [{ record: [{ title: '', sports_name: '' }] }],
    }),
  ])
  const alike = days.flatMap(({ record }) => record).filter(row => `${row.title} ${row.sports_name}`.includes(name))
  return { ...totals, alike: alike.length }
}

const saveTraining = (told: Told) =>
  v1.recordsave<null>({
    sports_id: told.sports_id ?? 1,
    sports_name: told.name,
    sports_timenum: secondsOf(told),
    sports_heats: told.kcal,
    sports_num: told.num,
    video_path: ' ',
    project_id: told.project_id,
    icon: ' ',
  })

const training = {
  mark: trainings,
  isSeen: (before: Sums, now: Sums, { kcal }: Told) => hasBurnt(before, now, kcal),
}

/** How a result reaches the servers, by what it was done for. */
const ways = {
  free: { ...training, save: saveTraining },
  history: { ...training, save: saveTraining, words: '这次运动已保存到运动历史记录' },
  gym: {
    ...training,
    save: ({ gym_id, project_id, num: number, kcal: calories, ...told }) =>
      v1.addGym({ gym_id, project_id, number, calories, time_cost: secondsOf(told) }),
    isOfToday: ({ training_type }) => training_type === '1',
    instead: 'history',
  },
  plan: {
    save: ({ my_id, ai_id }) => v1.planMySportsRecordSave({ my_id, ai_id }),
    // Sent again, it stays what it is.
    mark: () => Promise.resolve(''),
    isOfToday: () => true,
    instead: 'history',
  },
  piece: {
    ...training,
    save: told =>
      v1.taskStatusSave({
        id: told.debris_id,
        sports_num: told.num,
        sports_timenum: secondsOf(told),
        sports_heats: told.kcal,
      }),
    words: '',
    instead: 'history',
  },
  treadmill: {
    save: ({ km, time, power }) => v1.savetreadmill({ sports_num: km, sports_timenum: time, sports_heats: power }),
    mark: runTotals,
    isSeen: (before, now, { power }) => hasBurnt(before, now, power),
  },
  challenge: {
    save: told => v1.schoolSave({ ...figuresOf(told), unit: told.unit }),
    async mark({ active_id: act_id }) {
      const { data } = take(await v1.sportRecord({ act_id, limit: 20, page: 1 }), { data: [] as Figures[] })
      return takeList(data).map(({ number, duration }) => [number, duration])
    },
    isOfToday: () => true,
    instead: 'history',
  },
  meeting: {
    isFilmed: true,
    // Where only films count, the page of one without says so.
    isWanted: async told =>
      hasFilm(told) ||
      !Number((await orBlank(v1.GetActivityList({ id: told.active_id }), { ai_video_save: 0 })).ai_video_save),
    save: told => v1.SaveActivity({ ...figuresOf(told), unit: told.unit === '1' ? '分钟' : '个' }),
    async mark({ active_id: activity_id, project_id, status, unit }) {
      const board = await v1.GetRankList<{ user: Figures | null } | null>({
        activity_id,
        project_id,
        limit: 1,
        page: 1,
        status,
        unit: unit === '1' ? '分钟' : '个数',
        is_total: 1,
      })
      return [board?.user?.number, board?.user?.duration]
    },
    words: '',
    instead: 'history',
  },
} satisfies Record<string, Way>

export type Purpose = keyof typeof ways
export const wayOf = (purpose: Purpose): Way => ways[purpose]

const hasFilm = ({ path = 'false' }: Told) => path !== 'false'

/** Once the servers have the film, it is not sent again. */
export const lacksFilm = ({ purpose, told }: { purpose: Purpose; told: Told }) =>
  !!wayOf(purpose).isFilmed && hasFilm(told) && !told.pathfullurl

/** Answers where the servers have it. */
export async function sendFilm({ path = '' }: Told) {
  if (!(await readFile(path))) throw new Refusal('视频已经不在手机里')
  const { fullurl } = await uploadTo('main', 'video')(path)
  toast('上传成功', { icon: 'success' })
  return fullurl
}
