import { sampleUsers } from './people'
import { nextId } from '../ids'

/** Somebody whom a user can enter for an event: the user or a friend. Only the older sign-up pages use this. */
export interface Player {
  id: number
  owner: number
  name: string
  phone: string
}

export const players: Player[] = []

export const playersOf = (owner: number) => players.filter(player => player.owner === owner)

export function addPlayer(player: Omit<Player, 'id'>) {
  players.push({ ...player, id: nextId(players) })
}

const { qing, zhe } = sampleUsers
addPlayer({ owner: qing.id, name: '许青禾', phone: qing.mobile })
addPlayer({ owner: qing.id, name: '陈哲', phone: zhe.mobile })
