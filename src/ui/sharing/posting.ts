import { postToFeed } from '@/core/feed-post'
import { uploadTo } from '@/core/uploads'
import { busy, toast } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import type { Way } from './share-sheet'

/**
 * Makes a way into the city's feed that is taken once a page: another tap would post the same again. `post` answers what
 * the servers say, and nothing where nothing was posted.
 */
export function usePosting() {
  const posting = useDraft({ isOut: false }, 'posting')
  return (post: () => Promise<string | undefined>): Way => {
    const way = async () => {
      if (posting.isOut) return toast('只能分享一次哟~')
      const words = await post()
      if (words === undefined) return
      posting.isOut = true
      toast(words)
    }
    return Object.defineProperty(way, 'done', { get: () => posting.isOut })
  }
}

/** The same for a picture on the phone, with these words. */
export function usePicturePosting(content: string) {
  const posting = usePosting()
  return (path: string) =>
    posting(async () => {
      const { fullurl: image } = await uploadTo('main')(path).finally(busy('正在发布'))
      return postToFeed({ content, image })
    })
}
