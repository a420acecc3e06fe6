import type { PageNavigation } from '@/platform/pages'

/** 1: the room's targets are for each day. 2: they are for all its days together. */
export type RoomType = 1 | 2

export const roomTypeText = (type: RoomType | string) => (Number(type) === 1 ? '日训练房' : '总训练房')
export const roomPage = (type: RoomType | string) =>
  `/pages/gym/${Number(type) === 1 ? 'fitness_day_joined' : 'fitness_have_joined'}`

export interface RoomExercise {
  id: number
  title: string
}

interface Invitation {
  id: number | string
  title: string
  password: string
  nickname?: string
}

/** The page for inviting friends to a room, and the values to open it with. The password isn't part of the address. */
export const invitationPage = ({
  id,
  title,
  password,
  nickname = '',
}: Invitation): Parameters<PageNavigation['open']> => [
  '/pages/gym/share',
  { qywz: `${nickname}邀请你加入健身房`, jiaoshi: id, roomname: title },
  { qymm: password },
]
