import { endpoints, open, paged, photoUrl, refuse } from '../../api'
import { agreements, news, questions, videoCategories, videos } from '../../data/content'
import { dateText, inDays, unixSeconds } from '../../data/dates'

const videoRecords = videos.map(({ id, title, photo: name, video, watched, category, content }) => ({
  id,
  cid: category,
  title,
  content,
  cover_pathimage: photoUrl(name),
  video_pathimage: `/uploads/${video}.mp4`,
  watch_number: watched,
  createtime: unixSeconds(inDays(-id, '9:00')),
}))

const articles = news.map(({ id, title, photo: name, time, content }) => ({
  id,
  title,
  content,
  cover_pathimage: photoUrl(name),
  updatetime: dateText(time),
}))

export default endpoints({
  'GET /api/v1/kvra/News/list': open(({ fields }) => paged(articles, fields)),
  'GET /api/v1/kvra/News/newsDetail': open(
    ({ fields }) => articles.find(({ id }) => id === Number(fields.id)) ?? refuse('资讯不存在'),
  ),
  'GET /api/v1/kvra/News/detail': open(({ fields: { id = '' } }) => agreements[id] ?? refuse('内容不存在')),
  'POST /api/v1/kvra/News/zxxy': open(() => agreements.cancel),

  'GET /api/v1/kvra/Article/list': open(({ fields }) => paged(questions, fields)),
  'GET /api/v1/kvra/Article/detail': open(
    ({ fields }) => questions.find(({ id }) => id === Number(fields.id)) ?? refuse('文章不存在'),
  ),

  'GET /api/v1/kvra/Video_Infor/category': open(() => videoCategories),
  'GET /api/v1/kvra/Video_Infor/list': open(({ fields }) =>
    paged(
      videoRecords.filter(({ cid }) => !Number(fields.cid) || cid === Number(fields.cid)),
      fields,
    ),
  ),
  'GET /api/Video/index': open(() => videoRecords.slice(0, 4)),
  'GET /api/Video/detail': open(
    ({ fields }) => videoRecords.find(({ id }) => id === Number(fields.id)) ?? refuse('视频不存在'),
  ),
})
