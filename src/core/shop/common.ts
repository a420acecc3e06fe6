import { reactive } from 'vue'
import { shop } from '../api/shop'
import { inBackground } from '../api/failures'
import { config } from '../config'
import { isRecord, parseRecord } from '../api/records'
import { setSwitches, switches, type Switches } from '../session/switches'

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

/** The shop's settings, as its staff made them: colours, contents of the front page, adverts and contact data. */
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

const state = reactive({
  appStyle: {},
  modulesData: { categoryModules: [], searchModules: [] },
  adData: { pageAdverts: [], categoryAdverts: {} },
  appConfig: {},
  version: config.versionName,
  versionCode: config.versionCode,
  config: switches,
} as ShopSetup & { version: string; versionCode: string; config: Switches })

/**
 * Reads a page that consists of blocks. Empty values may arrive with a wrong type, such as a list in place of a record.
 * They get the right type here.
 */
export function readBlockPage(given: unknown): BlockPage | undefined {
  if (!isRecord(given)) return undefined
  const words = (value: unknown) => (isRecord(value) ? value : {}) as Record<string, string>
  /**
   * Converts a list of records, and leaves out all else. An empty list in it stands for an empty record, and is
   * converted, too.
   */
  const records = (value: unknown) =>
    Array.isArray(value) ? value.filter(row => typeof row === 'object' && row).map(words) : []
  const { params, style }: Record<string, unknown> = words(given.page)
  return {
    page: { params: words(params), style: words(style) },
    item: records(given.item).map(({ name, type, params, style, data }) => ({
      name: String(name ?? ''),
      type: String(type),
      params: words(params),
      style: words(style),
      data: records(data),
    })),
  }
}

async function load() {
  const found = parseRecord(await shop.setup(), { appStyle: {}, modulesData: {}, adData: {}, appConfig: {} })
  const modules = parseRecord(found.modulesData, {
    homeModules: undefined as unknown,
    categoryModules: [] as ShopCategory[],
    searchModules: [] as { keywords: string }[],
  })
  return Object.assign(state, found, {
    modulesData: { ...modules, homeModules: readBlockPage(modules.homeModules) },
    adData: parseRecord(found.adData, { pageAdverts: [] as Advert[], categoryAdverts: {} }),
  })
}

let loading: ReturnType<typeof load> | undefined

/** The shop's settings. Pages show them as soon as they are loaded. */
export const common = {
  /** The settings. If they aren't loaded yet, as for guests, reading them starts to load them. */
  get state() {
    void common.need()
    return state
  },
  init() {
    loading = undefined
    void common.need()
  },
  /** Loads the settings, unless that was done already. */
  setup: () =>
    (loading ??= load().catch((error: unknown) => {
      loading = undefined
      throw error
    })),
  /** Loads the settings in the background, for pages that can do without them. */
  need: () => inBackground(common.setup),
  setConfig: setSwitches,
}
