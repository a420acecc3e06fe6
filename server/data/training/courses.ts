import { refuse } from '../../refusal'
import { sampleUsers } from '../people/people'

export interface Course {
  id: number
  category: string
  title: string
  minutes: number
  photo: string
  /** Name of the video. */
  video: string
  often: string
  equipment: string
  wear: string
  remark: string
  /** Ids of the people who have the course among their favourites. */
  fans: Set<number>
}

export const courseCategories = ['热身', '力量', '拉伸']

const { qing, yuan, yue, lu, ke, mu, he } = sampleUsers
const course = (id: number, category: string, title: string, minutes: number, photo: string, video: string) => ({
  ...{ id, category, title, minutes, photo, video },
  often: '每周三次，隔天练',
  equipment: '不需要器材',
  wear: '运动鞋、一块瑜伽垫',
})

export const courses: Course[] = [
  {
    ...course(1, '热身', '跑前五分钟', 5, 'room-dawn-stretch-qing-5', 'jump3'),
    remark: '从脚踝到肩膀，一步步热起来。出门跑步之前跟着做一遍。',
    fans: new Set([qing.id, yuan.id, lu.id, he.id]),
  },
  {
    ...course(2, '力量', '第一次深蹲', 12, 'room-day-squat-yue-2', 'shoulderKnee3'),
    remark: '阿岳教练讲清楚膝盖、脚尖和背的位置，适合从来没有练过的人。',
    fans: new Set([yuan.id, ke.id, mu.id]),
  },
  {
    ...course(3, '力量', '俯卧撑进阶', 15, 'room-dusk-lift-zhe-3', 'shoulder'),
    remark: '先靠墙，再跪姿，最后标准俯卧撑。四周一个台阶。',
    fans: new Set([yue.id, ke.id]),
  },
  {
    ...course(4, '拉伸', '久坐的肩背', 8, 'room-day-yoga-lu-4', 'stretchShoulders'),
    often: '每天一次，午休时',
    remark: '在办公室也能做。打开胸口，放松肩膀。',
    fans: new Set([qing.id, mu.id, he.id]),
  },
  {
    ...course(5, '热身', '跳绳的节奏', 10, 'room-day-jump-yuan-7', 'jump6'),
    equipment: '一根跳绳',
    remark: '先不拿绳，找到脚下的节奏，再一点点加快。',
    fans: new Set([yuan.id]),
  },
  {
    ...course(6, '拉伸', '睡前放松', 9, 'room-night-yoga-man-1', 'triangularStretchingLeft'),
    often: '每天一次，睡觉前',
    remark: '动作很慢，呼吸很长。做完就可以关灯。',
    fans: new Set([lu.id, mu.id]),
  },
]

export const courseOf = (id: number) => courses.find(course => course.id === id) ?? refuse('课程不存在')
