import { busy } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, request } from '@/platform/http'
import { read } from './api/client'
import { endpointConfig } from './config'
import { isLost } from './failures'
import { session } from './session'

interface Post {
  content: string
  /** Addresses of pictures; for a run, of its web page. */
  image: string
  /** 2 a run, 3 a web page. */
  urltype?: 2 | 3
  extend?: string
}

/** Somebody has posted or deleted: every list of posts that is open asks anew. */
export const renewPosts = () => events.emit(POSTS_CHANGED_EVENT)
export const POSTS_CHANGED_EVENT = 'postsChanged'

/** Puts what somebody shares into the city's feed, and answers what the servers say to it. */
export async function postToFeed(post: Post) {
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  const token = session.vuex_token
  // Whoever sees nothing happen shares it once more.
  const done = busy('正在发布')
  try {
    const response = await request({
      url: `${endpointConfig.app_url}/addons/miniform/Community/dyNamic`,
      method: 'POST',
      header: { 'content-type': 'application/x-www-form-urlencoded', token },
      data: { ...post },
    })
    const { msg = '' } = read(response, 'any', token)
    renewPosts()
    return msg
  } catch (error) {
    // It may be there all the same: whoever shares it again posts it twice.
    throw isLost(error) ? new HttpFailure('request:fail 没有收到回复，请先到「个人主页」查看') : error
  } finally {
    done()
  }
}
