import type { Kit } from './athlete'
import { seededRandom } from './svg'

/** A person with the same clothes and hair in every picture, so that users recognise them. */
export interface Person extends Kit {
  /** Background colour of the person's avatar. */
  backdrop: string
}

export const PEOPLE = {
  /** Sample user 早八跑团阿哲 */
  zhe: { backdrop: '#ffe3b5', shirt: '#ffd233', band: '#ffffff', bib: true },
  /** Sample user 林小满 */
  man: { backdrop: '#c9e4ff', shirt: '#ffffff', cut: 'tail', bib: true },
  /** Sample user 山野小叶 */
  ye: { backdrop: '#ffd9d3', shirt: '#ff5d4d', shoe: '#ffd233', skin: 1, cut: 'cap', band: '#ffffff' },
  /** Sample user 许青禾 */
  qing: { backdrop: '#cdf3e6', shirt: '#12b590', shoe: '#ffd233', skin: 1, cut: 'bun' },
  /** Sample user 老顾骑行记 */
  gu: { backdrop: '#ded6ff', shirt: '#7a5bff', shoe: '#ffd233', cut: 'short', hair: '#8a8f9e' },
  /** Sample user 汤圆不加糖 */
  yuan: { backdrop: '#ffe0ea', shirt: '#ff8fb0', shorts: '#3c2f96', shoe: '#ffffff', cut: 'bun', hair: '#3a2018' },
  /** Sample user 阿岳教练 */
  yue: { backdrop: '#d5e4ff', shirt: '#0f2a66', shorts: '#17204a', shoe: '#22cdf2', skin: 2, cut: 'short' },
  /** Sample user 江边老周 */
  zhou: {
    backdrop: '#e3ecd8',
    shirt: '#5c9a4a',
    shorts: '#2c3a55',
    shoe: '#ffffff',
    skin: 1,
    cut: 'cap',
    band: '#2c3a55',
    hair: '#8a8f9e',
  },
  /** Sample user 小鹿早睡早起每天跑五公里 */
  lu: { backdrop: '#fff0c8', shirt: '#22cdf2', shorts: '#0f2a66', shoe: '#ff5d4d', cut: 'bob', hair: '#17204a' },
  /** Sample user 大可爱打球 */
  ke: {
    backdrop: '#ffdcc2',
    shirt: '#ff8f1f',
    shorts: '#a13d12',
    shoe: '#ffffff',
    skin: 2,
    cut: 'short',
    band: '#a13d12',
  },
  /** Sample user 苏木 */
  mu: {
    backdrop: '#d3f0f5',
    shirt: '#ffffff',
    shorts: '#12b590',
    shoe: '#12b590',
    skin: 1,
    cut: 'tail',
    hair: '#5b3424',
    band: '#12b590',
  },
  /** Sample user 何教练 */
  he: {
    backdrop: '#e6ecf6',
    shirt: '#e5352b',
    shorts: '#17204a',
    shoe: '#17204a',
    cut: 'cap',
    band: '#e5352b',
    hair: '#17204a',
  },
} satisfies Record<string, Person>

export type PersonName = keyof typeof PEOPLE

/** The person on the avatar of users who haven't chosen a picture. */
export const GUEST: Person = { backdrop: '#e6ecf6', shirt: '#8fa3cc', hair: '#56627f' }

const BACKDROPS = ['#ffe3b5', '#c9e4ff', '#ffd9d3', '#cdf3e6', '#ded6ff', '#e3ecd8', '#fff0c8']
const SHIRTS = ['#ffd233', '#ffffff', '#ff5d4d', '#12b590', '#7a5bff', '#ff8fb0', '#22cdf2', '#5c9a4a']
const HAIR = ['#17204a', '#5b3424', '#3a2018', '#56627f']
const CUTS = ['short', 'tail', 'bun', 'bob', 'cap'] as const

/** A made-up person. The same number always gives the same person. */
export function passerBy(number: number): Person {
  const chance = seededRandom(number * 7919)
  const oneOf = <Choice>(choices: readonly Choice[]) => choices[Math.floor(chance() * choices.length)]!
  return {
    backdrop: oneOf(BACKDROPS),
    shirt: oneOf(SHIRTS),
    hair: oneOf(HAIR),
    cut: oneOf(CUTS),
    skin: oneOf([0, 1, 2] as const),
    band: oneOf(SHIRTS),
  }
}

/** A person by their name in PEOPLE. A number gives a made-up person, anything else the guest. */
export const personBy = (name: string): Person =>
  name in PEOPLE ? PEOPLE[name as PersonName] : /^\d+$/.test(name) ? passerBy(Number(name)) : GUEST
