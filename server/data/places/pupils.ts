import { refuse } from '../../refusal'
import { recordsOfPeople } from '../records'
import { events, type CityEvent } from '../events/events'
import { people } from '../people/people'

/** Somebody who takes part in an event for their school and class. */
export interface Pupil {
  event: CityEvent
  person: number
  name: string
  /** The pupil's number at school. */
  number: string
  school: string
  grade: string
  classes: string
}

const GRADES_BY_SCHOOL: Record<string, string[]> = {
  望潮实验小学: ['四年级', '五年级'],
  澜东附属小学: ['四年级', '五年级'],
  澄湖中学: ['初一', '初二'],
}
const CLASSES = ['1班', '2班']

/** All schools, with their grades and classes. */
export const schools = Object.entries(GRADES_BY_SCHOOL).map(([name, grades]) => ({
  name,
  children: grades.map(grade => ({ name: grade, children: CLASSES.map(classes => ({ name: classes })) })),
}))

export const pupils = recordsOfPeople<Pupil>()

export const pupilOf = (person: number, event: CityEvent) =>
  pupils.find(pupil => pupil.person === person && pupil.event === event)

export function enrol(pupil: Pupil) {
  const { event, person, school, grade, classes, number } = pupil
  if (!GRADES_BY_SCHOOL[school]?.includes(grade) || !CLASSES.includes(classes)) refuse('学校或班级不存在')
  if (pupilOf(person, event)) refuse('您已报名')
  if (pupils.some(other => other.event === event && other.school === school && other.number === number))
    refuse('该学号已报名')
  pupils.push(pupil)
}

const FAMILY_NAMES = [...'林陈周吴徐孙马朱胡郭何高']
const GIVEN_NAMES = '一诺 子涵 沐阳 若溪 浩宇 可欣 梓轩 语桐 知远 安然 嘉树 书瑶 景行'.split(' ')

/** The sample users who are pupils. */
const samplePupils = people.slice(-72)

for (const event of events.filter(({ meeting }) => meeting?.isForSchools))
  samplePupils.forEach(({ id }, at) => {
    const { name: school, children } = schools[at % schools.length]!
    const grade = children[Math.floor(at / 3) % children.length]!
    pupils.push({
      event,
      person: id,
      name: FAMILY_NAMES[at % FAMILY_NAMES.length]! + GIVEN_NAMES[at % GIVEN_NAMES.length]!,
      number: String(20_260_100 + at),
      school,
      grade: grade.name,
      classes: CLASSES[Math.floor(at / 6) % CLASSES.length]!,
    })
  })
