import { formatDate } from '@/core/values/dates'
import { oss } from '@/core/content/images'
import { drawPoster, type PosterStep, type Sharer } from '@/ui/sharing/poster'

/** The result of an event's run, as texts for its page and its poster. */
export interface MatchResult {
  match: { cover?: string; title?: string }
  km: string
  pace: string
  use_time: string
  updatetime: string
  /** The last figure of the result: energy, or steps. */
  last: { value: string | number; title: string }
}

/** Month, day and time of a moment in Unix seconds. */
export const resultTimeText = (seconds: number) => formatDate(seconds * 1000, 'MM-dd hh:mm')

const textStep = (
  text: string | number,
  x: number,
  y: number,
  size: number,
  color: string,
  isBold = false,
): PosterStep => ({
  text,
  x,
  y,
  size,
  color,
  weight: isBold ? 'bold' : 400,
})

export function drawResultPoster(
  { match, km, pace, use_time, updatetime, last }: MatchResult,
  { avatar, nickname = '' }: Sharer,
) {
  const figure = (value: string | number, title: string, x: number, below: number) => [
    textStep(value, x, 310, 17, '#666666', true),
    textStep(title, below, 322, 9, '#999999'),
  ]
  return drawPoster({ width: 292, height: 427 }, [
    { picture: oss(match.cover), x: 0, y: 0, w: 292, h: 165 },
    textStep('我的运动打卡！', 100, 190, 14, '#000000', true),
    { picture: oss(avatar, 0, 0, 1, 'avatar'), x: 30, y: 200, w: 38, h: 38, radius: 19 },
    { ...textStep(nickname, 30, 252, 9, '#333333'), maxWidth: 96 },
    textStep(updatetime, 20, 268, 9, '#999999'),
    textStep(km, 130, 250, 42, '#666666', true),
    textStep('公里', 250, 250, 11, '#666666'),
    { picture: '/static/mararhon/line.png', x: 0, y: 280, w: 292, h: 3 },
    ...figure(pace, '平均配速', 30, 35),
    ...figure(use_time, '用时', 110, 125),
    ...figure(last.value, last.title, 220, 225),
    textStep('扫描二维码', 152, 388, 10, '#333333'),
    textStep('下载Quenlo体育', 152, 402, 10, '#333333'),
    { picture: '/static/app.png', x: 230, y: 370, w: 43, h: 43 },
  ])
}
