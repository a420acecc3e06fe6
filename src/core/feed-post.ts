import { request } from '@/platform/http'
import { endpointConfig } from './config'
import type { Reply } from './reply'
import { session } from './session'

interface Post {
  content: string
  /** Addresses of pictures; for a run, of its web page. */
  image: string
  /** 2 a run, 3 a web page. */
  urltype?: 2 | 3
  extend?: string
}

/** Puts what somebody shares into the city's feed. */
export async function postToFeed(post: Post) {
  const { data } = await request<Reply>({
    url: `${endpointConfig.app_url}/addons/miniform/Community/dyNamic`,
    method: 'POST',
    header: { 'content-type': 'application/x-www-form-urlencoded', token: session.vuex_token },
    data: { ...post },
  })
  return data
}
