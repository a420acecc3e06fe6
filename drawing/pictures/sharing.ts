import { brand, glyph } from '../icons'
import { coin } from '../marks'
import type { Picture } from '../svg'

// White icons on full circles, which are visible on sheets, grey pages and dimmed photos.
const wechat = coin(brand('wechat', '#fff', 28), '#079a4b')
const moments = coin(glyph('aperture-fill', 'white', 30), '#12b590')
const qq = coin(brand('qq', '#fff', 26), '#1479d6')
const weibo = coin(brand('sinaweibo', '#fff', 28), '#d8322a')
const feed = coin(glyph('planet-fill', 'white', 28), '#165fe8')
const save = coin(glyph('download-simple-bold', 'white', 24), '#56627f')
const more = coin(glyph('dots-three-bold', 'white', 26), '#8a97b1')

export const sharing: Record<string, Picture> = {
  '/static/share/group-icon.png': feed,
  '/static/share/wechat-icon.png': wechat,
  '/static/share/QQ-icon.png': qq,
  '/static/share/wechat-group-icon.png': moments,

  '/static/my/share/dow.png': save,
  '/static/my/share/dt.png': feed,
  '/static/my/share/pyq.png': moments,
  '/static/my/share/wx.png': wechat,
  '/static/my/share/qq.png': qq,

  '/static/myphoto/wechat.png': wechat,
  '/static/myphoto/friend.png': moments,
  '/static/myphoto/wb.png': weibo,
  '/static/myphoto/circle.png': feed,
  '/static/myphoto/download.png': save,
  '/static/myphoto/more.png': more,

  '/static/photoContest/dynamic.png': feed,
  '/static/photoContest/friends.png': moments,
  '/static/photoContest/wechar.png': wechat,
  '/static/photoContest/qq.png': qq,

  '/static/mararhon/friend.png': moments,
  '/static/mararhon/wechat.png': wechat,
  '/static/mararhon/qq.png': qq,

  '/static/sport/circleTo.png': feed,
  '/static/sport/wechat.png': wechat,
  '/static/sport/circleFriends.png': moments,

  '/static/sport/treadmillshare/share.png': feed,
  '/static/sport/treadmillshare/friend.png': moments,
  '/static/sport/treadmillshare/wechat.png': wechat,
}
