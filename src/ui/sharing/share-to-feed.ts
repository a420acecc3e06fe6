import { postToFeed } from '@/core/content/feed-post'
import { uploadTo } from '@/core/content/uploads'
import { busy, toast } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import type { ShareAction } from './share-sheet'

/**
 * Lets the user share something in the city's feed, but only once per page: another tap would post the same again.
 * `post` returns the servers' message, or undefined if nothing was posted.
 */
export function useShareToFeed() {
  const posting = useDraft({ isOut: false }, 'posting')
  return (post: () => Promise<string | undefined>): ShareAction => {
    const share = async () => {
      if (posting.isOut) return toast('只能分享一次哟~')
      const words = await post()
      if (words === undefined) return
      posting.isOut = true
      toast(words)
    }
    return Object.defineProperty(share, 'done', { get: () => posting.isOut })
  }
}

/** Lets the user share a picture from the phone in the city's feed, with this text, but only once per page. */
export function useSharePictureToFeed(content: string) {
  const posting = useShareToFeed()
  return (path: string) =>
    posting(async () => {
      const { fullurl: image } = await uploadTo('main')(path).finally(busy('正在发布'))
      return postToFeed({ content, image })
    })
}
