import { endpoints, open, replyWithBody } from '../../api'
import { districts } from '../../data/city'
import { posters } from '../../data/content'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '../../data/events/online-runs'
import { sports } from '../../data/training/sports'

/** Settings that the app loads before the user has signed in. */
export default endpoints({
  'GET /addons/miniform/common/init': open(() => ({
    // Address of the image store. Empty, as the mock server stores the pictures itself.
    upload: { cdnurl: '' },
    category: sports.map(({ id, title }) => ({ id, name: title })),
    swiper: posters.map(({ name, title }) => ({ title, path: `/uploads/${name}.png` })),
    index_list: [],
    theme: { color: '#165fe8' },
    __token__: 'quenlo',
  })),

  // The mock server never offers an update.
  'GET /api/fenwshop/common/update': open(() => ({ versionCode: '107', content: '', iosLink: '', enforce: 0 })),
  'GET /sports/app/latest': open(() => ({
    av_version: '2.4.17',
    av_download_url: '',
    av_update_log: '',
    av_is_force_update: 0,
  })),

  'GET /api/v1/zovazovi/Index/systemOption': open(() => ({
    run_modulus: { jl_modulus: KILOMETRES_A_STEP, kll_modulus: KILOCALORIES_A_KILOMETRE },
  })),
  'GET /api/v1/my/Home/location': open(({ fields }) => {
    const streets = districts.find(({ name }) => name === fields.area)?.streets ?? []
    // This endpoint sends its list in `msg`.
    return replyWithBody({
      code: 1,
      msg: streets.map((name, index) => ({ id: index + 1, name, shortname: name })),
      data: null,
    })
  }),
})
