import { endpoints, listOf, paged, photoUrl, refuse, say } from '../../api'
import { timeText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import { exercises } from '../../data/training/exercises'
import {
  acceptPrize,
  cardsOf,
  chooseCards,
  collectPrize,
  isComplete,
  isPieceDone,
  prizeFor,
  turnPiece,
  turnsLeft,
  type Card,
} from '../../data/events/puzzles'

const puzzleOf = (id?: string) => {
  const event = eventOf(Number(id))
  return { event, ...(event.puzzle ?? refuse('活动不存在')) }
}
const pictureOf = ({ event, picture }: Card) => photoUrl(event.puzzle!.cards[picture]!)
const PRIZE_PICTURES: Record<string, string> = {
  计数跳绳: photoUrl('ware-rope-coral'),
  游泳馆单次票: photoUrl('goods-ticket-blue'),
  运动毛巾: photoUrl('ware-towel-mint'),
}
const stateOf = (card: Card) => {
  if (!isComplete(card)) return 'not_record'
  return card.prize ? { accepted: 'unissued', 'handed out': 'Issued' }[card.prize.state] : 'not_claimed'
}

export default endpoints({
  'POST /api/spell/Activity/detail': ({ user, fields }) => {
    const { event, draw, choose } = puzzleOf(fields.id)
    return {
      id: event.id,
      title: event.title,
      star_time: timeText(event.start),
      end_time: timeText(event.end),
      lottery_time: timeText(draw),
      selectSpell: cardsOf(user.id, event).length,
      selectSpellNum: choose,
      rule_remark: `<p>${event.introduction}</p><p>每天可以翻开三块，完成背后的训练就得到这一块。</p>`,
      jackpot_image: PRIZE_PICTURES.计数跳绳,
      indexpage_bgimage: photoUrl('hills-dawn-2'),
      spellbgimage: photoUrl('hills-spring-5'),
      finish_spellbgimage: photoUrl('hills-dawn-2'),
      drawbgimage: photoUrl('hills-dusk-4'),
    }
  },
  // No puzzle of the sample data has a password.
  'GET /api/spell/Activity/checkPassword': () => refuse('密码错误'),
  'POST /api/spell/Spell/collect': ({ user, fields }) => {
    const { event, cards } = puzzleOf(fields.id)
    const own = cardsOf(user.id, event)
    return cards.map((name, at) => ({
      id: at + 1,
      is_select: own.some(({ picture }) => picture === at) ? 1 : 0,
      spell_image_grey: photoUrl(name),
      spell_image_colour: photoUrl(name),
    }))
  },
  'POST /api/spell/Spell/selectSpell': ({ user, fields }) =>
    chooseCards(
      user.id,
      Number(fields.said),
      listOf(fields.id).map(id => Number(id) - 1),
    ),
  'POST /api/spell/Spell/userSelectSpell': ({ user, fields }) => {
    const rows = cardsOf(user.id, puzzleOf(fields.id).event).map(card => ({
      sid: card.id,
      status: isComplete(card) ? 'complete' : 'get_spell',
      spell: { spell_image_colour: pictureOf(card) },
    }))
    return paged(rows, fields)
  },
  'POST /api/spell/Spell/userSpell': ({ user, fields }) => {
    const card = cardsOf(user.id, puzzleOf(fields.id).event).find(({ id }) => id === Number(fields.sid))
    return (card ?? refuse('卡片不存在')).pieces.map(piece => {
      const exercise = exercises.find(({ project_id }) => project_id === piece.project_id)
      return {
        id: piece.id,
        sid: card!.id,
        status: isPieceDone(piece) ? 1 : piece.turned ? 0 : -1,
        ai_title: exercise?.title,
        ai_project: piece.project_id,
        type: piece.unit === '个' ? '定量' : '定时',
        num: piece.amount,
        usertrunID: piece.turned ? piece.id : null,
      }
    })
  },
  'POST /api/spell/Spell/dayTurnSurplus': ({ user, fields }) => ({
    SurplusCount: turnsLeft(user.id, puzzleOf(fields.id).event),
  }),
  'POST /api/spell/Spell/checkTurn': ({ user, fields }) =>
    turnPiece(user.id, Number(fields.sid), Number(fields.skid)).id,
  'POST /api/spell/Spell/startChallenge': ({ user, fields }) => {
    const pieces = cardsOf(user.id, puzzleOf(fields.said).event).flatMap(card => card.pieces)
    if (!pieces.some(({ id, turned }) => turned && id === Number(fields.skid))) refuse('请先翻开拼图')
  },

  'POST /api/spell/Prize/myStartPrize': ({ user, fields }) =>
    cardsOf(user.id, puzzleOf(fields.id).event)
      .filter(({ prize }) => prize || !fields.ismy)
      .map(card => ({
        status: stateOf(card),
        spell: { spell_image_grey: pictureOf(card), spell_image_colour: pictureOf(card) },
        UserPrizeLogID: card.id,
        prizetitle: prizeFor(card),
        prizetype: '1',
        prizeimage: PRIZE_PICTURES[prizeFor(card)],
        prizecheck_remark: '<p>到望潮体育中心服务台领取，由工作人员告知核销密码。</p>',
      })),
  'POST /api/spell/Prize/list': ({ fields }) =>
    paged(
      puzzleOf(fields.id).prizes.map((title, id) => ({ id, title, image: PRIZE_PICTURES[title] })),
      fields,
    ),
  'POST /api/spell/Prize/acceptPrize': ({ user, fields }) => acceptPrize(user.id, Number(fields.id)),
  'POST /api/spell/Prize/prizeExchange': ({ user, fields }) => {
    collectPrize(user.id, Number(fields.id), fields.pw ?? '')
    return say('兑换成功')
  },
})
