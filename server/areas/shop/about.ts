import { endpoints, open } from '../../frame'

export default endpoints({
  'GET /api/fenwshop/common/about': open(() => ({
    name: 'Quenlo体育商城',
    logo: '/static/shop/common/logo.png',
    copyright: `© ${new Date().getFullYear()} Quenlo体育`,
  })),
})
