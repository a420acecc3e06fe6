import { endpoints, open, paged, photo, refuse } from '../frame'
import { world } from '../world'
import { dateText, inDays, seconds } from '../world/dates'

const videos = world.videos.map(({ id, title, photo: name, film, watched, category, content }) => ({
  id,
  cid: category,
  title,
  content,
  cover_pathimage: photo(name),
  video_pathimage: `/uploads/${film}.mp4`,
  watch_number: watched,
  createtime: seconds(inDays(-id, '9:00')),
}))

const news = world.news.map(({ id, title, photo: name, content }) => ({
  id,
  title,
  content,
  cover_pathimage: photo(name),
  updatetime: dateText(inDays(-id, '10:00')),
}))

export default endpoints({
  'GET /api/v1/kvra/News/list': open(({ fields }) => paged(news, fields)),
  'GET /api/v1/kvra/News/newsDetail': open(
    ({ fields }) => news.find(({ id }) => id === Number(fields.id)) ?? refuse('资讯不存在'),
  ),
  'GET /api/v1/kvra/News/detail': open(({ fields: { id = '' } }) => world.agreements[id] ?? refuse('内容不存在')),
  'POST /api/v1/kvra/News/zxxy': open(() => world.agreements.cancel),

  'GET /api/v1/kvra/Video_Infor/category': open(() => world.videoCategories),
  'GET /api/v1/kvra/Video_Infor/list': open(({ fields }) =>
    paged(
      videos.filter(({ cid }) => !Number(fields.cid) || cid === Number(fields.cid)),
      fields,
    ),
  ),
  'GET /api/Video/index': open(() => videos.slice(0, 4)),
  'GET /api/Video/detail': open(
    ({ fields }) => videos.find(({ id }) => id === Number(fields.id)) ?? refuse('视频不存在'),
  ),
})
