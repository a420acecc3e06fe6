import { endpoints, open, refuse } from '../frame'

export default endpoints({
  'GET /addons/miniform/user/index': open(({ user }) => ({ userInfo: user ?? refuse('请登录后操作', { code: 401 }) })),
})
