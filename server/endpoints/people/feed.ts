import { endpoints, listOf, paged, refuse, say, type Fields } from '../../api'
import { withdrawFromChallenges } from '../../data/people/challenges'
import { block, blocks, hasBlockBetween, isFollowing, refuseIfBlocked } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import { addComment, addPost, like, posts, removePost, type Comment, type Post } from '../../data/people/posts'

function postOf(id: string | undefined, user: Person) {
  const post = posts.find(post => post.id === Number(id)) ?? refuse('动态不存在')
  refuseIfBlocked(user.id, post.user)
  return post
}

const faceOf = (id?: number) => {
  const { nickname, avatar } = personOf(id) ?? { nickname: '已注销', avatar: '' }
  return { nickname, avatar }
}

/** A post, as every endpoint shows it. */
const postRecord = (post: Post, user: Person) => ({
  id: post.id,
  user_id: post.user,
  createtime: post.time,
  dynamic: post.text,
  urltype: post.kind,
  image: post.address,
  extend: post.extend,
  likes: post.likes.size,
  melikes: post.likes.has(user.id) ? 1 : 2,
  collection: 0,
  meit: Number(isFollowing(user.id, post.user)),
})

const REPLIES_PER_PAGE = 3

function rowOf(comment: Comment, user: Person) {
  const { id, text, time, likes } = comment
  return {
    id,
    userinfo: faceOf(comment.user),
    content: text,
    createtime: time,
    dz: Number(likes.has(user.id)),
    likes: likes.size,
    replyInfo: comment.thread ? { nickname: faceOf(comment.answers).nickname } : undefined,
  }
}

const commentsFor = ({ comments }: Post, user: Person) =>
  comments.filter(comment => !hasBlockBetween(user.id, comment.user))

const repliesTo = (post: Post, thread: number, user: Person) =>
  commentsFor(post, user)
    .filter(comment => comment.thread === thread)
    .map(comment => rowOf(comment, user))

/** A comment that begins a thread, with the first answers to it. */
function threadOf(post: Post, comment: Comment, user: Person) {
  const { data, last_page } = paged(repliesTo(post, comment.id, user), {}, REPLIES_PER_PAGE)
  return { ...rowOf(comment, user), arr: data, children: data.length ? 0 : 5, pages: 1, page_number: last_page - 1 }
}

function findComment({ post_id }: Fields, user: Person) {
  const id = Number(post_id)
  const found = posts.find(({ comments }) => comments.some(comment => comment.id === id)) ?? refuse('评论不存在')
  const post = postOf(String(found.id), user)
  return { post, comment: commentsFor(post, user).find(comment => comment.id === id) ?? refuse('评论不存在') }
}

const postsBy = ({ user_id }: Fields, user: Person) =>
  posts.filter(post => post.user === Number(user_id) && !hasBlockBetween(user.id, post.user))

const saidOf = (on: boolean) => say(on ? '点赞成功' : '取消点赞')

export default endpoints({
  'GET /addons/miniform/Community/dynamicList': ({ user, fields }) => {
    const seen = posts.filter(post => !hasBlockBetween(user.id, post.user))
    const rows = seen.map(post => ({
      ...postRecord(post, user),
      ...faceOf(post.user),
      images: post.images,
      comment: commentsFor(post, user).length,
    }))
    return paged(rows, fields)
  },
  'GET /addons/miniform/Community/dynamicDetails': ({ user, fields }) => {
    const post = postOf(fields.dynamic_id, user)
    return { ...postRecord(post, user), images: post.images, userinfo: faceOf(post.user) }
  },
  'GET /api/v1/my/Home/dynamicList': ({ user, fields }) => {
    const theirs = postsBy(fields, user)
    const rows = theirs.map(post => ({
      ...postRecord(post, user),
      ...faceOf(post.user),
      image_text: post.images,
      community: commentsFor(post, user).length,
    }))
    return paged(rows, fields)
  },
  'GET /api/v1/my/Home/photoWall': ({ user, fields }) =>
    paged(
      postsBy(fields, user)
        .filter(({ kind }) => kind === 0)
        .flatMap(({ images }) => images.map(image_path => ({ image_path }))),
      fields,
    ),

  'POST /addons/miniform/Community/dyNamic': ({ user, fields }) => {
    const { content = '', image = '', extend = '' } = fields
    // Some posts, such as shared posters, have no `urltype`. They count as posts with pictures (0).
    const kind = Number(fields.urltype ?? 0)
    const files = listOf(image)
    if (!content.trim() && !files.length) refuse('说点什么，或者选一张图片')
    const hasImages = kind === 0 || kind === 3
    addPost({
      user: user.id,
      text: content.trim(),
      kind,
      images: hasImages ? files : [],
      address: hasImages ? '' : (files[0] ?? ''),
      extend,
    })
    return say('发布成功')
  },
  'GET /api/v1/Miniform/del': ({ user, fields }) => {
    const post = postOf(fields.id, user)
    if (post.user !== user.id) refuse('只能删除自己的动态')
    removePost(post)
    return say('删除成功')
  },
  'POST /api/v1/Miniform/report_news': ({ user, fields }) =>
    say(postOf(fields.miniform_id, user) && '举报成功，我们会尽快处理'),
  'POST /addons/miniform/Community/communityLike': ({ user, fields }) => {
    const isOn = fields.type === '8'
    like(postOf(fields.dynamicID, user), user.id, isOn)
    return saidOf(isOn)
  },
  'GET /addons/miniform/Community/likePeople': ({ user, fields }) =>
    paged(
      [...postOf(fields.dynamic_id, user).likes]
        .filter(id => !hasBlockBetween(user.id, id))
        .map(id => ({
          user_id: id,
          meit: Number(isFollowing(user.id, id)),
          userinfo: faceOf(id),
        })),
      fields,
    ),

  'GET /addons/miniform/Communitypost/dynamicCommentList': ({ user, fields }) => {
    const post = postOf(fields.dynamic_id, user)
    const latestFirst = commentsFor(post, user)
      .filter(({ thread }) => !thread)
      .reverse()
    const threads = latestFirst.map(comment => threadOf(post, comment, user))
    return paged(threads, fields)
  },
  'GET /addons/miniform/Communitypost/commentChild': ({ user, fields }) =>
    paged(
      repliesTo(postOf(fields.dynamic_id, user), Number(fields.flag), user),
      { page: fields.page },
      REPLIES_PER_PAGE,
    ),
  'POST /addons/miniform/Communitypost/publishComment': ({ user, fields }) => {
    const post = postOf(fields.community_id, user)
    const text = (fields.content ?? '').trim()
    if (!text) refuse('请输入评论内容')
    const thread = Number(fields.flag)
    const answered = commentsFor(post, user).find(({ id }) => id === Number(fields.pid))
    if (!thread) return say('评论成功', { comment: threadOf(post, addComment(post, { user: user.id, text }), user) })
    if (!answered) refuse('评论已删除')
    const answer = addComment(post, { user: user.id, text, thread, answers: answered.user, answered: answered.id })
    return say('回复成功', { comment: rowOf(answer, user) })
  },
  'POST /addons/miniform/Communitypost/dynamicLike': ({ user, fields }) => {
    const { post, comment } = findComment(fields, user)
    const isOn = fields.type === '4'
    like(post, user.id, isOn, comment)
    return saidOf(isOn)
  },
  'POST /addons/miniform/Communitypost/deleteComments': ({ user, fields }) => {
    const { post, comment } = findComment(fields, user)
    if (comment.user !== user.id) refuse('只能删除自己的评论')
    post.comments = post.comments.filter(({ id, thread }) => id !== comment.id && thread !== comment.id)
    return say('删除成功')
  },
  'POST /addons/miniform/Communitypost/report': ({ user, fields }) => say(findComment(fields, user) && '举报成功'),

  'GET /api/v1/Miniform/pullBlack': ({ user, fields }) => {
    const other = personOf(fields.follow_id) ?? refuse('用户不存在')
    if (other === user) refuse('不能拉黑自己')
    block(user.id, other.id)
    withdrawFromChallenges(user.id, other.id)
    return say('已拉黑')
  },
  // The app shows `data` to the user, so it contains the message.
  'GET /api/v1/Miniform/cancelBlackout': ({ user, fields }) => {
    const at = blocks.findIndex(block => block.user === user.id && block.blocks === Number(fields.follow_id))
    if (at >= 0) blocks.splice(at, 1)
    return '已取消拉黑'
  },
})
