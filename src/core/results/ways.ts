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
  /** Answers false for what is not to be saved. */
  save(told: Told): Promise<Saved | null | undefined | false>
  /**
   * Figures of the user's that are others once the result has arrived: one whose reply got lost is not sent twice.
   * Where there is no such thing, nobody can tell, and the user decides.
   */
  mark?(told: Told): Promise<unknown>
  /** Says nothing when all went well. */
  quiet?: true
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

/** Sent again, it stays what it is. */
const sameAgain = () => Promise.resolve('')

/** What the user's runs come to: nothing before the first. */
export const runTotals = () => listOf(v1.mySportData<object[]>({ datetype: 0, plate_type: 2 }))

/** How a result reaches the servers, by what it was done for. */
const ways = {
  free: {
    save: told =>
      v1.recordsave({
        sports_id: told.sports_id,
        sports_name: told.name,
        sports_timenum: secondsOf(told),
        sports_heats: told.kcal,
        sports_num: told.num,
        video_path: ' ',
        project_id: told.project_id,
        icon: ' ',
      }),
  },
  gym: {
    save: ({ gym_id, project_id, num: number, kcal: calories, ...told }) =>
      v1.addGym({ gym_id, project_id, number, calories, time_cost: secondsOf(told) }),
  },
  plan: { save: ({ my_id, ai_id }) => v1.planMySportsRecordSave({ my_id, ai_id }), mark: sameAgain },
  piece: {
    save: told =>
      v1.taskStatusSave({
        id: told.debris_id,
        sports_num: told.num,
        sports_timenum: secondsOf(told),
        sports_heats: told.kcal,
      }),
    mark: sameAgain,
    quiet: true,
  },
  treadmill: {
    save: ({ km, time, power }) => v1.savetreadmill({ sports_num: km, sports_timenum: time, sports_heats: power }),
    mark: runTotals,
  },
  challenge: {
    save: told => v1.schoolSave({ ...figuresOf(told), unit: told.unit }),
    async mark({ active_id: act_id }) {
      const { data } = take(await v1.sportRecord({ act_id, limit: 20, page: 1 }), { data: [] as Figures[] })
      return takeList(data).map(({ number, duration }) => [number, duration])
    },
  },
  meeting: {
    async save(told) {
      const { ai_video_save } = await orBlank(v1.GetActivityList({ id: told.active_id }), { ai_video_save: 0 })
      const hasFilm = told.path !== 'false'
      // Its page says that it doesn't count.
      if (!hasFilm && Number(ai_video_save)) return false
      if (hasFilm) await sendFilm(told)
      return v1.SaveActivity({ ...figuresOf(told), unit: told.unit === '1' ? '分钟' : '个' })
    },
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
    quiet: true,
  },
} satisfies Record<string, Way>

export type Purpose = keyof typeof ways
export const wayOf = (purpose: Purpose): Way => ways[purpose]

/** Once the servers have the film, it is not sent again with the next try. */
async function sendFilm(told: Told) {
  if (told.pathfullurl) return
  if (!(await readFile(told.path!))) throw new Refusal('视频已经不在手机里')
  told.pathfullurl = (await uploadTo('main', 'video')(told.path!)).fullurl
  toast('上传成功', { icon: 'success' })
}
