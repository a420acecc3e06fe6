import { toast } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { v1 } from '../api/v1'
import { Refusal } from '../api/failures'
import { blankIfRefused, parseList, parseRecord } from '../api/records'
import { uploadTo } from '../content/uploads'
import { fetchSavedFigures, hasResultArrived } from './efforts'
import type { ResultSender, ResultTexts } from './sender'
import { workoutSenders } from './workout-results'

interface Score {
  number: number
  duration: number | string
}

const secondsOf = ({ time = '0:0' }: ResultTexts) => {
  const [minutes, seconds] = time.split(':').map(Number)
  return 60 * minutes + seconds
}

/** Fields that sports meetings and challenges have in common. */
const figuresOf = (told: ResultTexts) => ({
  activity_id: told.active_id,
  project_id: told.project_id,
  number: told.num,
  duration: secondsOf(told),
  status: told.status,
  project_name: told.name,
  calories: told.kcal,
})

const saveTraining = (told: ResultTexts) =>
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

const training = { mark: (told: ResultTexts) => fetchSavedFigures(1, told), isSeen: hasResultArrived }

/** How each kind of result is sent to the servers. */
const senders = {
  ...workoutSenders,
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
    // There is no need to find out whether the result has arrived: saving it twice changes nothing.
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
  challenge: {
    save: told => v1.schoolSave({ ...figuresOf(told), unit: told.unit }),
    async mark({ active_id: act_id }) {
      const { data } = parseRecord(await v1.sportRecord({ act_id, limit: 20, page: 1 }), { data: [] as Score[] })
      return parseList(data).map(({ number, duration }) => [number, duration])
    },
    isOfToday: () => true,
    instead: 'history',
  },
  meeting: {
    isFilmed: true,
    // If the meeting only counts results with a video, a result without one isn't saved, and its page says so.
    async prepare(told) {
      if (hasVideo(told)) return told
      const { ai_video_save } = await blankIfRefused(v1.GetActivityList({ id: told.active_id }), { ai_video_save: 0 })
      return Number(ai_video_save) ? undefined : told
    },
    save: told => v1.SaveActivity({ ...figuresOf(told), unit: told.unit === '1' ? '分钟' : '个' }),
    async mark({ active_id: activity_id, project_id, status, unit }) {
      const board = await v1.GetRankList<{ user: Score | null } | null>({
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
} satisfies Record<string, ResultSender>

export type Purpose = keyof typeof senders
export const senderOf = (purpose: Purpose): ResultSender => senders[purpose]

const hasVideo = ({ path = 'false' }: ResultTexts) => path !== 'false'

export const hasVideoToUpload = ({ purpose, told }: { purpose: Purpose; told: ResultTexts }) =>
  !!senderOf(purpose).isFilmed && hasVideo(told) && !told.pathfullurl

/** Uploads the video of a result, and returns its URL. */
export async function uploadResultVideo({ path = '' }: ResultTexts) {
  if (!(await readFile(path))) throw new Refusal('视频已经不在手机里')
  const { fullurl } = await uploadTo('main', 'video')(path)
  toast('上传成功', { icon: 'success' })
  return fullurl
}
