import { inDays, unixSeconds } from '../dates'
import { sampleUsers } from '../people/people'
import { recordsOfPeople } from '../records'

/** An exercise before the camera, as the city's catalogue describes it. */
interface CatalogueExercise {
  project_id: number
  title: string
  /** Name of the exercise's page in the app. */
  jump: string
  describe: string
  purpose: string
  rules: string[]
}

const exercise = (
  project_id: number,
  jump: string,
  title: string,
  describe: string,
  purpose: string,
  ...rules: string[]
): CatalogueExercise => ({ project_id, jump, title, describe, purpose, rules })

const PHONE_UP = '手机竖直放稳，人站到两三米外，让全身进入画面。'
const PHONE_DOWN = '手机横放在身体侧面两米左右的地方，让全身进入画面。'

export const exercises = [
  exercise(
    1,
    'jump6',
    '跳绳',
    '燃脂 · 心肺',
    '提高心肺耐力和手脚的协调。',
    PHONE_UP,
    '双脚同时起跳，前脚掌轻轻落地。',
    '身体保持直立，每跳过一次计一个。',
  ),
  exercise(
    2,
    'jump3',
    '开合跳',
    '热身 · 全身',
    '让全身迅速热起来，锻炼协调和耐力。',
    PHONE_UP,
    '跳起时双腿分开，双手举过头顶。',
    '落地时双腿并拢，双手回到身体两侧，计一个。',
  ),
  exercise(
    4,
    'jump5',
    '合掌跳',
    '热身 · 肩背',
    '活动肩背，提高起跳的节奏感。',
    PHONE_UP,
    '跳起时双腿分开，双手在头顶合掌。',
    '落地时双腿并拢，双手放下，计一个。',
  ),
  exercise(
    7,
    'jump7',
    '深蹲跳',
    '爆发 · 腿部',
    '锻炼大腿和臀部的爆发力。',
    PHONE_UP,
    '侧对手机，下蹲到大腿与地面平行。',
    '用力向上跳起，双腿伸直，计一个。',
  ),
  exercise(
    38,
    'leapfrog',
    '蛙跳',
    '爆发 · 腿部',
    '锻炼腿部力量和起跳能力。',
    PHONE_UP,
    '侧对手机，深蹲后摆臂跳起。',
    '落地时屈膝缓冲。',
  ),
  exercise(
    36,
    'exhibitionJump',
    '展臂大跳',
    '燃脂 · 全身',
    '舒展肩背，锻炼全身的协调。',
    PHONE_UP,
    '微微屈膝后跳起，双臂向两侧伸直。',
    '双臂弯着或放着的不计。',
  ),
  exercise(
    3,
    'shoulderKnee',
    '高抬腿',
    '燃脂 · 核心',
    '提高心肺能力，锻炼腹部和大腿。',
    PHONE_UP,
    '从左腿开始，左右轮流抬高膝盖。',
    '支撑腿伸直，抬起一次计一个。',
  ),
  exercise(
    6,
    'shoulderKnee3',
    '深蹲',
    '力量 · 臀腿',
    '锻炼大腿和臀部，保护膝关节。',
    PHONE_UP,
    '侧对手机，双手向前平举，等待识别。',
    '蹲到大腿低于膝盖，再完全站直。',
  ),
  exercise(
    47,
    'beforeTheKickL',
    '左侧前踢腿',
    '灵活 · 髋部',
    '活动髋部，拉伸大腿后侧。',
    PHONE_UP,
    '支撑腿站稳，左腿伸直向前踢。',
    '放下后再踢下一次。',
  ),
  exercise(
    48,
    'beforeTheKickR',
    '右侧前踢腿',
    '灵活 · 髋部',
    '活动髋部，拉伸大腿后侧。',
    PHONE_UP,
    '支撑腿站稳，右腿伸直向前踢。',
    '放下后再踢下一次。',
  ),
  exercise(
    39,
    'leftKnee',
    '左侧顶膝',
    '核心 · 腹部',
    '锻炼腹部和身体的稳定。',
    PHONE_UP,
    '面对手机站直，抬起左膝。',
    '上身不要歪，放下后再抬。',
  ),
  exercise(
    40,
    'rightKnee',
    '右侧顶膝',
    '核心 · 腹部',
    '锻炼腹部和身体的稳定。',
    PHONE_UP,
    '面对手机站直，抬起右膝。',
    '上身不要歪，放下后再抬。',
  ),
  exercise(
    41,
    'sideFlatLift',
    '侧平举左抬腿',
    '平衡 · 臀部',
    '锻炼臀部外侧和平衡能力。',
    PHONE_UP,
    '双臂侧平举，左腿向侧面抬起。',
    '手臂保持不动，腿放下后再抬。',
  ),
  exercise(
    42,
    'sideFlatRight',
    '侧平举右抬腿',
    '平衡 · 臀部',
    '锻炼臀部外侧和平衡能力。',
    PHONE_UP,
    '双臂侧平举，右腿向侧面抬起。',
    '手臂保持不动，腿放下后再抬。',
  ),
  exercise(
    32,
    'squatTwist',
    '深蹲+扭胯手臂上举',
    '协调 · 全身',
    '把下蹲和转体连起来，锻炼协调。',
    PHONE_UP,
    '先下蹲，再站直扭胯，双臂上举。',
    '双腿站直时计一个。',
  ),
  exercise(
    31,
    'abdominalRoll',
    '卷腹',
    '核心 · 腹部',
    '锻炼上腹部，对腰的压力小。',
    PHONE_DOWN,
    '屈膝平躺，头朝右，双手去摸膝盖。',
    '肩膀抬离地面计一个，躺平后再起。',
  ),
  exercise(
    30,
    'sitUps',
    '仰卧起坐',
    '核心 · 腹部',
    '锻炼腹部力量和耐力。',
    PHONE_DOWN,
    '屈膝平躺，头朝右，用腹部坐起。',
    '躺平后再起，不要用手臂借力。',
  ),
  exercise(
    8,
    'shoulder',
    '俯卧撑',
    '力量 · 胸臂',
    '锻炼胸部、手臂和核心。',
    PHONE_DOWN,
    '双手撑地，身体成一条直线。',
    '下落时手肘贴近身体，撑起计一个。',
  ),
  exercise(
    35,
    'alternateLeg',
    '仰卧交替抬腿',
    '核心 · 下腹',
    '锻炼下腹部和髋部。',
    PHONE_DOWN,
    '平躺，双腿伸直，左右轮流抬起。',
    '两腿放平后再抬下一次。',
  ),
  exercise(
    37,
    'legExtensions',
    '仰卧腿屈伸',
    '核心 · 下腹',
    '锻炼下腹部，动作平缓。',
    PHONE_DOWN,
    '平躺，把膝盖收向胸前，再慢慢伸直。',
  ),
  exercise(
    34,
    'sideBrace',
    '侧支撑抬腿',
    '核心 · 侧腰',
    '锻炼侧腰和臀部外侧。',
    PHONE_DOWN,
    '右前臂撑地，身体侧面成直线。',
    '抬起上面的腿，放下后再抬。',
  ),
  exercise(
    5,
    'hand',
    '弯腰触地',
    '拉伸 · 腿后侧',
    '拉伸大腿后侧和腰背。',
    PHONE_UP,
    '侧对手机，双腿伸直，弯腰去摸地面。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    53,
    'horseStep',
    '侧身蹲马步',
    '力量 · 大腿',
    '锻炼大腿耐力。',
    PHONE_UP,
    '侧对手机，半蹲，双手向前平举。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    51,
    'oneLeg',
    '闭眼单腿站立',
    '平衡 · 全身',
    '了解并提高身体的平衡能力。',
    PHONE_UP,
    '双臂侧平举，抬起一只脚，闭上眼睛。',
    '脚落地就停止计数。',
  ),
  exercise(
    33,
    'standingChest',
    '站姿扩胸',
    '拉伸 · 胸部',
    '打开胸部，改善久坐的姿势。',
    PHONE_UP,
    '面对手机站直，双臂向两侧展开。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    43,
    'stretchShoulders',
    '肩背部拉伸',
    '拉伸 · 肩背',
    '放松肩膀和背部。',
    PHONE_UP,
    '面对手机站直，双臂伸直举过头顶。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    45,
    'triangularStretchingLeft',
    '三角式左拉伸',
    '拉伸 · 侧腰',
    '拉伸侧腰和大腿内侧。',
    PHONE_UP,
    '双腿分开，双臂展开，向左侧弯。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    46,
    'triangularStretchingRight',
    '三角式右拉伸',
    '拉伸 · 侧腰',
    '拉伸侧腰和大腿内侧。',
    PHONE_UP,
    '双腿分开，双臂展开，向右侧弯。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    54,
    'hipBridge',
    '臀桥',
    '力量 · 臀部',
    '锻炼臀部，放松腰部。',
    PHONE_DOWN,
    '屈膝平躺，头朝右，把臀部抬起来。',
    '保持住，每一秒计一个。',
  ),
  exercise(
    29,
    'support',
    '平板支撑',
    '核心 · 全身',
    '锻炼核心的稳定和耐力。',
    PHONE_DOWN,
    '前臂撑地，身体成一条直线。',
    '保持住，每一秒计一个。',
  ),
]

export interface TrainingRecord {
  person: number
  project_id: number
  title: string
  count: number
  seconds: number
  kcal: number
  /** Seconds since 1970. */
  time: number
  /**
   * What the training counts for. `id` is the id of the gym room, puzzle piece, plan or activity. Within a plan or an
   * activity, `project` is the id of the exercise.
   */
  purpose: { kind: 'free' | 'gym' | 'piece' | 'plan' | 'activity'; id?: string; project?: number }
}

/** What users have trained before the camera, newest last. */
export const trainings = recordsOfPeople<TrainingRecord>()

/** Adds sample trainings of a person, with `every` days between them. Each has a higher count than the one before. */
function addSampleTrainings(
  person: number,
  project_id: number,
  { every = 2, times = 20, count = 40, minutes = 15, kcal = 200 },
) {
  const { title } = exercises.find(exercise => exercise.project_id === project_id)!
  for (let time = 0; time < times; time++)
    trainings.push({
      person,
      project_id,
      title,
      count: count + 4 * time,
      seconds: minutes * 60,
      kcal,
      time: unixSeconds(inDays(every * (time - times), '6:40')),
      purpose: { kind: 'free' },
    })
}

const { qing, yuan, yue, lu, ke, mu, he } = sampleUsers
addSampleTrainings(qing.id, 1, { times: 124, count: 1400 })
addSampleTrainings(yuan.id, 1, { every: 1, times: 60, count: 900, kcal: 310, minutes: 22 })
addSampleTrainings(yue.id, 2, { every: 1, times: 40, count: 300, kcal: 266, minutes: 25 })
addSampleTrainings(lu.id, 2, { times: 20, count: 120, kcal: 180 })
addSampleTrainings(ke.id, 1, { times: 20, count: 700, kcal: 342, minutes: 20 })
addSampleTrainings(mu.id, 2, { every: 3, times: 12, count: 90, kcal: 160 })
addSampleTrainings(he.id, 1, { times: 24, count: 800, kcal: 287, minutes: 18 })
