import type { Component } from 'vue'
import { shop } from '@/core/api/shop'
import type { PageBlock } from '@/core/shop/common'
import BannerBlock from './BannerBlock.vue'
import GapBlock from './GapBlock.vue'
import GoodsBlock from './GoodsBlock.vue'
import HeadlinesBlock from './HeadlinesBlock.vue'
import ArticleBlock from './ArticleBlock.vue'
import MenuBlock from './MenuBlock.vue'
import NoticeBlock from './NoticeBlock.vue'
import PicturesBlock from './PicturesBlock.vue'
import SearchBlock from './SearchBlock.vue'
import TilesBlock from './TilesBlock.vue'
import TitleBlock from './TitleBlock.vue'
import type { BlockItem } from './links'
import VideoBlock from './VideoBlock.vue'

interface Kind {
  view: Component
  /** Loads what the block shows, if that isn't what the staff put into it. */
  ask?: (block: PageBlock) => Promise<BlockItem[]>
  /** The block shows the adverts of the front page. */
  adverts?: true
  /** The block is shown even if it has no entries. */
  bare?: true
}

const ids = ({ data }: PageBlock, link: string) => data.map(entry => entry[link]).join(',')
// The block's entries as JSON text, because an empty list would not be sent.
const entries = ({ data }: PageBlock) => JSON.stringify(data)

/** By type: all blocks that the shop's staff can put on a page. */
export const blockKinds: Partial<Record<string, Kind>> = {
  banner: { view: BannerBlock },
  image: { view: PicturesBlock },
  advertBanner: { view: BannerBlock, adverts: true },
  advertImage: { view: PicturesBlock, adverts: true },
  video: { view: VideoBlock },
  menu: { view: MenuBlock },
  notice: { view: NoticeBlock },
  article: { view: ArticleBlock, ask: block => shop.blockArticles({ ids: ids(block, 'articleLink') }) },
  headlines: { view: HeadlinesBlock, ask: () => shop.headlines() },
  search: { view: SearchBlock, bare: true },
  activity: { view: TilesBlock, ask: block => shop.blockActivity({ data: entries(block) }) },
  categoryTitle: { view: TitleBlock, bare: true },
  classify: {
    view: MenuBlock,
    ask: block => shop.blockCategory({ col: block.params.colStyle, data: entries(block) }),
  },
  likes: { view: GoodsBlock, ask: () => shop.likes({ page: 'index' }) },
  goods: { view: GoodsBlock, ask: block => shop.blockGoods({ ids: ids(block, 'goodsLink') }) },
  bargain: { view: GoodsBlock },
  seckill: { view: GoodsBlock },
  empty: { view: GapBlock, bare: true },
  division: { view: GapBlock, bare: true },
}
