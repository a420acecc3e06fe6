import { refuse } from '../../refusal'
import { inDays, unixSeconds } from '../dates'
import { recordsOfPeople } from '../records'
import { eventOf, stateOfEvent, type CityEvent } from './events'
import { exercises, trainings } from '../training/exercises'
import { sampleUsers } from '../people/people'

/** A piece of a card. Once turned over, it names an exercise. The piece counts as soon as that exercise is done. */
export interface Piece {
  id: number
  project_id: number
  amount: number
  unit: '分' | '个'
  turned?: Date
}

/** A picture that somebody has chosen to put together, and what they win by it. */
export interface Card {
  id: number
  person: number
  event: CityEvent
  /** Index in the event's `cards`. */
  picture: number
  pieces: Piece[]
  prize?: { title: string; state: 'accepted' | 'handed out' }
}

const PIECES_PER_CARD = 6
const TURNS_A_DAY = 3
/** Staff tell this code to winners who fetch their prize. */
const PRIZE_CODE = '246810'

const cards = recordsOfPeople<Card>()
let lastId = 0

export const cardsOf = (person: number, event: CityEvent) =>
  cards.filter(card => card.person === person && card.event === event)

const cardOf = (person: number, id: number) =>
  cards.find(card => card.person === person && card.id === id) ?? refuse('卡片不存在')

/** A puzzle piece counts as done as soon as a training for it has been stored. */
export const isPieceDone = ({ id }: Piece) =>
  trainings.some(({ purpose }) => purpose.kind === 'piece' && Number(purpose.id) === id)

export const isComplete = ({ pieces }: Card) => pieces.every(isPieceDone)

export function chooseCards(person: number, id: number, pictures: number[]) {
  const event = eventOf(id)
  const { choose, cards: all } = event.puzzle ?? refuse('活动不存在')
  if (stateOfEvent(event) !== 'running') refuse('活动尚未开始或已结束')
  if (cardsOf(person, event).length) refuse('您已选择过拼图')
  if (new Set(pictures).size !== choose || pictures.some(picture => !all[picture])) refuse(`请选择${choose}张拼图`)
  for (const picture of pictures) addCard(person, event, picture)
}

function addCard(person: number, event: CityEvent, picture: number) {
  const card: Card = { id: ++lastId, person, event, picture, pieces: piecesFor(picture) }
  cards.push(card)
  return card
}

const piecesFor = (picture: number): Piece[] =>
  Array.from({ length: PIECES_PER_CARD }, (_, at) => {
    const isTimed = (picture + at) % 2 === 0
    const { project_id } = exercises[(picture + at) % 3]!
    return { id: ++lastId, project_id, amount: isTimed ? 1 : 20 + 5 * at, unit: isTimed ? '分' : '个' }
  })

export const turnsLeft = (person: number, event: CityEvent) =>
  TURNS_A_DAY -
  cardsOf(person, event)
    .flatMap(({ pieces }) => pieces)
    .filter(({ turned }) => turned && turned >= inDays(0)).length

export function turnPiece(person: number, card: number, piece: number) {
  const { event, pieces } = cardOf(person, card)
  const turned = pieces.find(({ id }) => id === piece) ?? refuse('拼图不存在')
  if (turned.turned) return turned
  if (stateOfEvent(event) !== 'running') refuse('活动已结束')
  if (turnsLeft(person, event) <= 0) refuse('今日机会已用完')
  turned.turned = new Date()
  return turned
}

/** The prize that a complete card wins once the prizes are drawn. */
export const prizeFor = ({ id, event }: Card) => event.puzzle!.prizes[id % event.puzzle!.prizes.length]!

export function acceptPrize(person: number, id: number) {
  const card = cardOf(person, id)
  if (card.event.puzzle!.draw > new Date()) refuse('尚未开奖')
  if (!isComplete(card)) refuse('拼图未完成')
  card.prize ??= { title: prizeFor(card), state: 'accepted' }
}

export function collectPrize(person: number, id: number, code: string) {
  const { prize } = cardOf(person, id)
  if (!prize) refuse('请先领取奖品')
  if (prize.state === 'handed out') refuse('奖品已兑换')
  if (code !== PRIZE_CODE) refuse('兑换码不正确')
  prize.state = 'handed out'
}

/** Adds a sample card. `count` of its pieces are turned over, and their exercises done. */
function addSampleCard(person: number, event: CityEvent, picture: number, count: number, days: number) {
  for (const piece of addCard(person, event, picture).pieces.slice(0, count)) {
    piece.turned = inDays(days, '20:00')
    const { project_id, id } = piece
    const { title } = exercises.find(exercise => exercise.project_id === project_id)!
    const time = unixSeconds(piece.turned)
    trainings.push({
      person,
      project_id,
      title,
      count: 60,
      seconds: 60,
      kcal: 12,
      time,
      purpose: { kind: 'piece', id: String(id) },
    })
  }
}

const { qing } = sampleUsers
addSampleCard(qing.id, eventOf(21), 1, PIECES_PER_CARD, -30)
addSampleCard(qing.id, eventOf(21), 3, 4, -29)
addSampleCard(qing.id, eventOf(14), 0, 2, -2)
addSampleCard(qing.id, eventOf(14), 2, 0, -2)
