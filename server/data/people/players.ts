import { sampleUsers } from './people'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'

/** Somebody whom a user can enter for an event: the user or a friend. Only the older sign-up pages use this. */
export interface Player {
  id: number
  person: number
  name: string
  phone: string
}

const players = recordsOfPeople<Player>()

export const playersOf = (person: number) => players.filter(player => player.person === person)

export function addPlayer(player: Omit<Player, 'id'>) {
  players.push({ ...player, id: nextId(players) })
}

const { qing, zhe } = sampleUsers
addPlayer({ person: qing.id, name: '许青禾', phone: qing.mobile })
addPlayer({ person: qing.id, name: '陈哲', phone: zhe.mobile })
