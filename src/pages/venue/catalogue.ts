import { computed, reactive, watch } from 'vue'
import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { homeCityName, homeDistricts } from '@/core/places/city'
import { toast } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import { withoutUnknownDistance, useCurrentPosition } from '@/ui/maps/current-position'
import { usePagedList, withRows } from '@/ui/lists/paged-list'
import { pickOne } from '@/ui/forms/pickers'

export interface VenueRow {
  id: number
  cid: number
  cover: string
  title: string
  /** In metres; undefined if unknown. */
  distance?: number
  address: string
  tagname?: { title: string }[] | null
  is_ball: number
  is_ticket: number
  /** 1 if users only reserve a day, and pay nothing. */
  book_method: number
  ball_minprice: number | string
  isbook: number
}

export interface SportTag {
  id: number | string
  title: string
  iconurl: string
}

const WHOLE_CITY = '全部'

/** The filters of both `venue` and `venueMotion`: all venues, those that can be booked, or the nearest first. */
const MODES = [
  { isbook: '', isdistance: '' },
  { isbook: 1, isdistance: '' },
  { isbook: '', isdistance: 1 },
]

/** A list of venues that can be searched by words and district. `narrowed` returns the page's own filters. */
export function useCatalogue(narrowed: () => { mode: number; cid: number | ''; tag?: number | string }) {
  const here = useCurrentPosition({ geocode: true })
  const search = useDraft({ words: '', district: '' }, 'search')
  /** The district that the user has chosen, else the one where they are, else the whole city. */
  const district = computed(() => {
    if (search.district || here.lng === '') return search.district || homeDistricts[0]
    return (here.address?.city === homeCityName && here.address.district) || homeCityName
  })

  let keyword = ''
  const list = usePagedList(
    async (page, place) => {
      // All pages of results are loaded for the same keyword, even if the user has typed another one meanwhile.
      if (page === 1) keyword = search.words.trim()
      const { mode, ...rest } = narrowed()
      const city = district.value === homeCityName ? '' : district.value
      const fields = { page, limit: 10, ...place, keyword, ...MODES[mode], city, ...rest }
      return withRows(await v1.GetBalllist<Paged<VenueRow>>(fields), withoutUnknownDistance(place))
    },
    { here },
  )
  watch(
    () => search.words,
    words => words || void list.restart(),
  )

  return reactive({
    here,
    list,
    search,
    district,
    find: () => void (search.words.trim() ? list.restart() : toast('请输入内容')),
    async pickDistrict() {
      const picked = await pickOne([WHOLE_CITY, ...homeDistricts], '选择区域')
      const wanted = picked === WHOLE_CITY ? homeCityName : picked
      if (!wanted || wanted === district.value) return
      search.district = wanted
      void list.restart()
    },
  })
}
