import { endpoints, open, say } from '../../api'
import { addRoute } from '../../data/training/routes'

export default endpoints({
  // The sample weather is always that of a clear day in December. `weather` holds the degrees, and `temp` the text.
  'POST /addons/running/Index/getWeather': open(() => ({ weather: 12, temp: '晴', quality: '优' })),

  'POST /api/v1/Outdoor/saveLine': ({ user, fields }) => {
    const { coordinate_id, title = '', difficulty, address = '' } = fields
    addRoute(user.id, Number(coordinate_id), { title, difficulty: Number(difficulty), address })
    return say('上传成功')
  },
})
