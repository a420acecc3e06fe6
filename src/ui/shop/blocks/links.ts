import { usePage } from '@/platform/pages'

/** An entry that the shop's staff put into a block. A tap opens the page that one of its links names. */
export interface BlockItem {
  id?: number
  title?: string
  name?: string
  description?: string
  image?: string
  price?: number | string
  market_price?: number | string
  video?: string
  goodsLink?: number
  articleLink?: number
  advertLink?: number
  shopLink?: number
  pageLink?: number
  /** Path of a page of the app that none of the other links can name. */
  link?: string
}

export function useBlockLinks() {
  const { open } = usePage()
  return (entry: BlockItem) => {
    const { goodsLink, articleLink, advertLink, shopLink, pageLink, link, title = '' } = entry
    if (goodsLink) open('/pages/product/goods', { id: goodsLink })
    else if (articleLink) open('/pages/article/details', { id: articleLink, title })
    else if (advertLink) open('/pages/article/advert', { id: advertLink })
    else if (shopLink) open('/pages/shop/shop', { id: shopLink })
    else if (pageLink) open('/pages/page/index', { id: pageLink })
    else if (link?.startsWith('/pages/')) open(link)
  }
}
