import { events } from '@/platform/events'
import { request } from '@/platform/http'
import { read } from './api/client'
import { endpointConfig } from './config'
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
export const renewPosts = () => events.emit(POSTS_CHANGED)
export const POSTS_CHANGED = 'postsChanged'

/** Puts what somebody shares into the city's feed, and answers what the servers say to it. */
export async function postToFeed(post: Post) {
  const token = session.vuex_token
  const response = await request({
    url: `${endpointConfig.app_url}/addons/miniform/Community/dyNamic`,
    method: 'POST',
    header: { 'content-type': 'application/x-www-form-urlencoded', token },
    data: { ...post },
  })
  const { msg = '' } = read(response, '', token)
  renewPosts()
  return msg
}
