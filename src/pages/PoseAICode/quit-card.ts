/** Texts of the card that asks whether to quit a session. They depend on what the session is for. */
export interface QuitCard {
  title: string
  /** `action`: "end" saves the result, "drop" discards it, "test" discards the whole fitness test. */
  leave: { text: string; action: 'end' | 'drop' | 'test' }
  stay: string
}

const training: QuitCard = { title: '是否放弃训练', leave: { text: '结束训练', action: 'end' }, stay: '继续训练' }

const cards: Record<string, QuitCard> = {
  1: { title: '是否放弃运动', leave: { text: '结束运动', action: 'end' }, stay: '再练一会' },
  3: { title: '现在退出将不保存测试成绩，是否确认退出？', leave: { text: '确认', action: 'test' }, stay: '取消' },
  5: { title: '退出将不计算比赛成绩，是否确认退出？', leave: { text: '退出', action: 'drop' }, stay: '取消' },
  10: { ...training, title: '还没达到目标，不计入挑战' },
}

export const quitCard = (type = '0', title = training.title) => cards[type] ?? { ...training, title }
