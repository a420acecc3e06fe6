import { endpoints, open, photoUrl } from '../../api'

const background_url = photoUrl('river-dawn-jog-qing-tall-3')

export default endpoints({
  'GET /api/fenwshop/common/about': open(() => ({
    name: 'Quenlo体育商城',
    logo: '/static/shop/common/logo.png',
    copyright: `© ${new Date().getFullYear()} Quenlo体育`,
  })),
  'POST /api/fenwshop/common/qrcode': open(() => [
    {
      template: 'fenwshopqrlist001',
      background_url,
      logo_src: photoUrl('goods-storefront-blue'),
      canvas_width: 500,
      canvas_height: 800,
      thumbnail_url: background_url,
      thumbnail_width: 66,
    },
    {
      template: 'fenwshopqr',
      background_url: '',
      logo_src: '',
      canvas_width: 500,
      canvas_height: 500,
      thumbnail_url: photoUrl('goods-qr-code-blue'),
      thumbnail_width: 88,
    },
  ]),
})
