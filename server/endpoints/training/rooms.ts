import { endpoints, open, paged, photoUrl, recordsOf, refuse, say } from '../../api'
import { dateText } from '../../data/dates'
import { exercises } from '../../data/training/exercises'
import { personOf } from '../../data/people/people'
import {
  addRoom,
  burntIn,
  requirePassword,
  roomCovers,
  reachedAmount,
  endOf,
  enterRoom,
  joinRoom,
  leaveRoom,
  openRooms,
  MAX_PEOPLE,
  roomOf,
  rooms,
  titleOf,
  type Room,
} from '../../data/training/rooms'

const headOf = (room: Room) => ({
  id: room.id,
  room_title: room.title,
  training_type: room.isDaily ? 1 : 2,
  coverimage: photoUrl(room.cover),
})
const termOf = (room: Room) => ({
  startTime: dateText(room.start).slice(0, 10),
  endTime: dateText(endOf(room)).slice(0, 10),
})
const facesOf = ({ members }: Room) => members.map(id => personOf(id)?.avatar ?? '')

export default endpoints({
  'GET /api/Gym/index': ({ user }) =>
    rooms
      .filter(({ members }) => members.includes(user.id))
      .reverse()
      .map(room => ({ ...headOf(room), projects: room.targets.map(({ project_id }) => titleOf(project_id)) })),
  'GET /api/Gym/gymList1': open(({ fields }) => {
    const { daily, project_id, training_type, search = '' } = fields
    const found = openRooms().filter(
      room =>
        (!Number(daily) || room.days === Number(daily)) &&
        (!Number(project_id) || room.targets.some(target => target.project_id === Number(project_id))) &&
        (!Number(training_type) || room.isDaily === (training_type === '1')) &&
        // The search also finds a room by its number, which is shown on the posters that invite to the room.
        (room.title.includes(search.trim()) || String(room.id) === search.trim()),
    )
    const rows = found.reverse().map(room => ({
      ...headOf(room),
      number: room.members.length,
      totalNumber: MAX_PEOPLE,
      daily: room.days,
      tips: room.isDaily ? '天，每天完成目标' : '天，一起完成总目标',
      room_password: room.password ? 1 : 0,
    }))
    return paged(rows, fields)
  }),
  'GET /api/Gym/sportEventList': open(() => exercises.map(({ project_id, title }) => ({ id: project_id, title }))),
  'GET /api/Cover/getCover': open(() => roomCovers.map(name => ({ coverimage: photoUrl(name) }))),

  'GET /api/Gym/isJoin': ({ user, fields }) => enterRoom(user.id, roomOf(fields.gym_id), fields.password),
  'GET /api/Gym/detailNotJoined': ({ user, fields }) => {
    const room = roomOf(fields.gym_id)
    requirePassword(user.id, room)
    return {
      ...headOf(room),
      ...termOf(room),
      projects: room.targets.map(({ project_id, amount, isTimed }) => ({
        title: titleOf(project_id),
        number: amount,
        company_name: isTimed ? '分钟' : '个',
      })),
      daily: room.days,
      headavatar: facesOf(room),
      diff: MAX_PEOPLE - room.members.length,
    }
  },
  'GET /api/Gym/joinGym': ({ user, fields }) => joinRoom(user.id, roomOf(fields.gym_id)),
  'GET /api/Gym/outGym': ({ user, fields }) => leaveRoom(user.id, roomOf(fields.gym_id)),

  'GET /api/Gym/detailJoined': ({ user, fields }) => {
    const room = roomOf(fields.gym_id)
    if (!room.members.includes(user.id)) refuse('你还没有加入这个健身房')
    const { targets } = room
    return {
      ...headOf(room),
      ...termOf(room),
      room_password: room.password,
      headavatar: facesOf(room),
      projects: targets.map(target => ({
        project_id: target.project_id,
        title: titleOf(target.project_id),
        jump: exercises.find(({ project_id }) => project_id === target.project_id)?.jump,
        company: target.isTimed ? 1 : 2,
        totalNumber: target.amount,
        myNumber: reachedAmount(room, target, user.id),
      })),
      schedule: room.members.map(member => {
        const shares = targets.map(target => Math.min(1, reachedAmount(room, target, member) / target.amount))
        return {
          user_id: member,
          headavatar: personOf(member)?.avatar,
          nickname: personOf(member)?.nickname,
          schedule: shares.filter(share => share === 1).length,
          total: targets.length,
          calories: burntIn(room, member),
          movement_amount: Math.round(shares.reduce((sum, share) => sum + share, 0) * 100),
          total_amount: targets.length * 100,
        }
      }),
    }
  },
  'POST /api/Gym/add': ({ user, fields }) => {
    const { room_title: title = '', room_password: password = '', cover_path = '' } = fields
    const days = Number(fields.daily)
    const targets = recordsOf(fields.projects).map(({ project, number, company }) => ({
      project_id: Number(project),
      amount: Number(number),
      isTimed: company === '1',
    }))
    const cover = roomCovers.find(name => cover_path.endsWith(photoUrl(name))) ?? refuse('请选择房间封面')
    if (!title.trim() || title.length > 7) refuse('房间名称为1到7个字')
    if (password && !/^\d{6}$/.test(password)) refuse('请输入6位数字的房间密码')
    if (![7, 15, 30].includes(days)) refuse('请选择训练时间')
    if (!targets.length || targets.length > 4 || targets.some(({ amount }) => !(amount > 0))) refuse('请选择训练')
    for (const { project_id } of targets) titleOf(project_id)
    const isDaily = fields.training_type === '1'
    const { id } = addRoom({ title, password, days, targets, cover, isDaily, start: new Date(), members: [user.id] })
    return say('创建成功', { id })
  },
})
