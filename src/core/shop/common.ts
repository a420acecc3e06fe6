import { reactive } from 'vue'
import { readStorage, writeStorage } from '@/platform/storage'
import { shop } from '../api/shop'
import { inBackground } from '../failures'
import { config } from '../config'
import { take } from '../records'

/** One part of a page that the shop's staff put together. */
export interface PageBlock {
  name: string
  type: string
  params: Record<string, string>
  style: Record<string, string>
  data: Record<string, unknown>[]
}

export interface BlockPage {
  page: { params: Record<string, string>; style: Record<string, string> }
  item: PageBlock[]
}

export interface ShopCategory {
  id: number
  name: string
  image: string
  description?: string
  childlist?: ShopCategory[]
}

export interface Advert {
  id: number
  media: string
}

/** How the shop looks and what it is made of, as its staff set it up. */
interface ShopSetup {
  appStyle: Partial<Record<HeaderStyle, string>> & { category_style?: number }
  modulesData: { homeModules?: BlockPage; categoryModules: ShopCategory[]; searchModules: { keywords: string }[] }
  adData: { pageAdverts: Advert[]; categoryAdverts: Record<string, Advert[]> }
  appConfig: {
    /** Root of the shop's web pages. */
    domain?: string
    comment_switch?: 'Y' | 'N'
    privacy_protection?: number
    user_agreement?: number
    tel_phone?: string
    working_hours?: string
  }
}
type HeaderStyle =
  | `${'cart' | 'user'}_nav_${'color' | 'image'}`
  | `${'user' | 'find'}_bg_${'color' | 'image'}`
  | `${'cart' | 'user' | 'find'}_font_color`

interface Switches {
  screenshot: boolean
  position: boolean
  map: boolean
}

const SWITCHES = 'fenwshop:config'

const state = reactive({
  appStyle: {},
  modulesData: { categoryModules: [], searchModules: [] },
  adData: { pageAdverts: [], categoryAdverts: {} },
  appConfig: {},
  version: config.versionName,
  versionCode: config.versionCode,
  config: { screenshot: true, position: true, map: true, ...readStorage<Partial<Switches>>(SWITCHES) },
} as ShopSetup & { version: string; versionCode: string; config: Switches })

let isThere = false

/** The shop's setup. Pages show it as soon as it comes; nobody waits for it. */
export const common = {
  state,
  init: () =>
    inBackground(async () => {
      const found = take(await shop.setup(), { appStyle: {}, modulesData: {}, adData: {}, appConfig: {} })
      Object.assign(state, found, {
        modulesData: take(found.modulesData, {
          homeModules: undefined as BlockPage | undefined,
          categoryModules: [] as ShopCategory[],
          searchModules: [] as { keywords: string }[],
        }),
        adData: take(found.adData, { pageAdverts: [] as Advert[], categoryAdverts: {} }),
      })
      isThere = true
    }),
  /** Asks for it where it has not come yet. */
  async need() {
    if (!isThere) await common.init()
  },
  setConfig(part: Partial<Switches>) {
    Object.assign(state.config, part)
    writeStorage(SWITCHES, state.config)
  },
}
