import { endpoints, open, refuse, say } from '../frame'
import { world } from '../world'

export default endpoints({
  // The sample data knows one day: a clear one in December.
  'POST /addons/running/Index/getWeather': open(() => ({ weather: 12, temp: '晴' })),

  'POST /api/v1/Outdoor/saveLine': ({ user, fields }) => {
    const { coordinate_id, title = '', difficulty, address = '' } = fields
    const workout = world.workouts.find(({ id, person }) => id === Number(coordinate_id) && person === user.id)
    if (!workout) refuse('运动记录不存在')
    world.routes.push({
      id: world.routes.length + 1,
      person: user.id,
      workout: workout.id,
      title,
      kind: workout.kind,
      difficulty: Number(difficulty),
      address,
    })
    return say('上传成功')
  },
})
