import { endpoints, refuse } from '../frame'

export default endpoints({
  'GET /api/v1/my/Home/index': ({ user, world, fields }) => {
    const person = fields.user_id ? world.people.find(({ id }) => id === Number(fields.user_id)) : user
    const { id, nickname, avatar, gender, bio, level } = person ?? refuse('用户不存在')
    return { id, nickname, avatar, gender, bio, level }
  },
})
