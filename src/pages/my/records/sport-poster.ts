import type { PosterStep } from '@/ui/sharing/poster'
import { SPORT_KINDS, type TotalsBySport } from './sport-kinds'

export interface SportSums {
  /** In minutes. */
  time: string
  calories: string
  /** Number of days on which the user did sport. */
  date: string
  plate: TotalsBySport
}

/**
 * Heights of the bars in a chart, up to 60 for the largest value, and the four labels of its scale: from 0 to 1.5 times
 * that value.
 */
export function barsOf(values: readonly number[]) {
  const most = Math.max(...values, 0)
  return {
    heights: values.map(value => (most ? (value / most) * 60 : 0)),
    scale: [0, most / 2, most, most * 1.5].map(Math.round),
  }
}

const GREY = '#666666'
const TIME_COLOR = '#5989FC'
const ENERGY_COLOR = '#45C998'
const BAR_X = [80, 145, 215, 280]
const NAME_X = [75, 145, 215, 280]

const words = (text: string | number, x: number, y: number, size = 10, color = GREY): PosterStep => ({
  ...{ text, x, y, size, color },
})
const scale = (figures: number[], from: number) =>
  figures.map((text, at): PosterStep => ({ ...words(text, 45, from - 30 * at), align: 'center' }))
const grid = (y: number): PosterStep => ({ fill: 'rgba(200,200,200,0.5)', x: 70, y, w: 240, h: 1 })
/** This much of each bar is hidden below the axis, so that only its top looks round. */
const HIDDEN_FOOT = 10
const bars = (heights: number[], ground: number, fill: string) =>
  heights.flatMap((h, at): PosterStep[] =>
    h ? [{ fill, x: BAR_X[at], y: ground - h, w: 20, h: h + HIDDEN_FOOT, radius: 10 }] : [],
  )
const names = (y: number) => SPORT_KINDS.map(({ title }, at) => words(title, NAME_X[at], y))
const sum = (title: string, x: number, value: string, middle: number): PosterStep[] => [
  { ...words(title, x, 460, 14), weight: 'bold' },
  { ...words(value, middle, 500, 25, '#000000'), weight: 'bold', align: 'center' },
]

export function sportPoster({ time, calories, date, plate }: SportSums, user: { nickname: string; avatar: string }) {
  const kinds = SPORT_KINDS.map(({ name }) => plate[name])
  const minutes = barsOf(kinds.map(({ time }) => time))
  const energy = barsOf(kinds.map(({ calories }) => Math.trunc(calories)))
  return [
    { fill: '#ffffff', x: 0, y: 0, w: 335, h: 540, radius: 15 },
    { fill: '#ffffff', x: 0, y: 560, w: 335, h: 115, radius: 15 },
    { picture: '/static/my/posterHead.png', x: 0, y: 0, w: 335, h: 400 },
    { fill: '#ffffff', x: 0, y: 100, w: 335, h: 440, radius: 15 },
    { ...words(user.nickname, 90, 48, 14, '#000000'), weight: 'bold', maxWidth: 190 },
    words(`这是我在Quenlo体育运动的第${date}天`, 90, 68),
    words('总时长', 120, 150),
    { fill: TIME_COLOR, x: 160, y: 142, w: 10, h: 10 },
    words('千卡', 230, 150),
    { fill: ENERGY_COLOR, x: 260, y: 142, w: 10, h: 10 },
    ...scale(minutes.scale, 270),
    ...[266, 206].map(grid),
    ...scale(energy.scale, 410),
    ...[406, 346].map(grid),
    ...bars(minutes.heights, 266, TIME_COLOR),
    ...bars(energy.heights, 406, ENERGY_COLOR),
    { fill: '#ffffff', x: 75, y: 407, w: 335, h: 115 },
    { fill: '#ffffff', x: 75, y: 267, w: 335, h: 20 },
    ...names(420),
    ...names(280),
    ...sum('总运动(分钟)', 30, time, 65),
    ...sum('总消耗(千卡)', 135, calories, 174),
    ...sum('累计运动(天)', 240, date, 275),
    ...posterFoot,
    { picture: user.avatar, x: 30, y: 30, w: 50, h: 50, radius: 25 },
  ] satisfies PosterStep[]
}

/** The bottom of all posters: the app's logo, and the QR code to download the app. */
export const posterFoot: PosterStep[] = [
  { picture: '/static/my/logo.png', x: 30, y: 580, w: 50, h: 50, radius: 5 },
  { picture: '/static/app.png', x: 240, y: 580, w: 70, h: 70, radius: 10 },
  words('扫描二维码下载，加入Quenlo体育!', 30, 650, 10, '#000000'),
]

export const POSTER = { width: 335, height: 675, background: '#f7f7f7' }
