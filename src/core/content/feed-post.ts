import { busy } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, request } from '@/platform/http'
import { parseReply } from '../api/client'
import { endpointConfig } from '../config'
import { isReplyLost } from '../api/failures'
import { session } from '../session/session'

interface Post {
  content: string
  /** URLs of the pictures; for a run, the URL of its web page. */
  image: string
  /** What the post links to: 2 a run, 3 a web page. */
  urltype?: 2 | 3
  extend?: string
}

/** Makes all open lists of posts reload, after the user has posted or deleted something. */
export const reloadPostLists = () => events.emit(POSTS_CHANGED_EVENT)
export const POSTS_CHANGED_EVENT = 'postsChanged'

/** Posts to the city's feed, and returns the servers' message. */
export async function postToFeed(post: Post) {
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  const token = session.vuex_token
  // Shows that the post is being sent. Otherwise, users would tap again.
  const done = busy('正在发布')
  try {
    const response = await request({
      url: `${endpointConfig.app_url}/addons/miniform/Community/dyNamic`,
      method: 'POST',
      header: { 'content-type': 'application/x-www-form-urlencoded', token },
      data: { ...post },
    })
    const { msg = '' } = parseReply(response, 'any', token)
    reloadPostLists()
    return msg
  } catch (error) {
    // The post may have arrived without a reply, and would appear twice if it were sent again. So the user is told to
    // look first.
    throw isReplyLost(error) ? new HttpFailure('request:fail 没有收到回复，请先到「个人主页」查看') : error
  } finally {
    done()
  }
}
