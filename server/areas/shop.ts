import { endpoints, open } from '../frame'

export default endpoints({
  // What the app asks for when it starts
  'GET /api/fenwshop/common/init': open(() => ({})),
  'GET /api/fenwshop/common/update': open(() => ({ versionCode: 107, content: '', iosLink: '', enforce: 0 })),
  'GET /api/fenwshop/cart/list': () => [],
  'POST /api/fenwshop/user/refresh': () => ({}),
  'GET /api/fenwshop/chat/list': () => [],
})
