export interface Emoji {
  /** Name of the group to which the emoji belongs; empty for the first group. */
  category: string
  /** The code in a text, such as "[微笑]". */
  phrase: string
  icon: string
}

const group = (category: string, icons: Record<string, string>): Emoji[] =>
  Object.entries(icons).map(([word, icon]) => ({ category, phrase: `[${word}]`, icon: `/static/emoji/${icon}.png` }))

/** The emoji that a text can contain. */
export const emojiTable = [
  ...group('', {
    ...{ 微笑: 'smiley', 眨眼: 'smiley-wink', 呆: 'smiley-blank', 无语: 'smiley-meh', 难过: 'smiley-sad' },
    ...{ 生气: 'smiley-angry', 紧张: 'smiley-nervous', 热化了: 'smiley-melting', 累倒: 'smiley-x-eyes' },
    ...{ 好酷: 'sunglasses', 赞: 'thumbs-up', 踩: 'thumbs-down', 鼓掌: 'hands-clapping', 握手: 'handshake' },
    ...{ 拜托: 'hands-praying', 再见: 'hand-waving', 爱心: 'heart', 庆祝: 'confetti', 礼物: 'gift', 蛋糕: 'cake' },
  }),
  ...group('运动', {
    ...{ 跑步: 'person-simple-run', 徒步: 'person-simple-hike', 骑行: 'person-simple-bike' },
    ...{ 游泳: 'person-simple-swim', 太极: 'person-simple-tai-chi', 跑鞋: 'sneaker-move', 哑铃: 'barbell' },
    ...{ 篮球: 'basketball', 足球: 'soccer-ball', 排球: 'volleyball', 网球: 'tennis-ball', 奖杯: 'trophy' },
    ...{ 奖牌: 'medal', 终点: 'flag-checkered', 火: 'fire' },
  }),
]

const icons = new Map(emojiTable.map(({ phrase, icon }) => [phrase, icon]))

/** Splits a text into words and emoji: only emoji have an `icon`. Unknown codes stay as they were typed. */
export const splitAtEmoji = (text: string) =>
  text.split(/(\[[^[\]()|]+\])/).flatMap(words => (words ? { words, icon: icons.get(words) } : []))
