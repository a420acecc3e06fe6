import { computed, reactive, watch } from 'vue'
import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { homeCityName, homeDistricts } from '@/core/city'
import { toast } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import { measuredFrom, useHere } from '@/ui/maps/here'
import { usePagedList, withRows } from '@/ui/lists/paged-list'
import { pickOne } from '@/ui/forms/pickers'

export interface VenueRow {
  id: number
  cid: number
  cover: string
  title: string
  /** In metres, where that is known. */
  distance?: number
  address: string
  tagname?: { title: string }[] | null
  is_ball: number
  is_ticket: number
  /** 1: whoever comes reserves the day and pays nothing. */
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

/** The ways to list venues that both pages offer: all, those that can be booked, the nearest first. */
const MODES = [
  { isbook: '', isdistance: '' },
  { isbook: 1, isdistance: '' },
  { isbook: '', isdistance: 1 },
]

/** Venues by words and district, and by what their page adds: a mode, and a category or a sport. */
export function useCatalogue(narrowed: () => { mode: number; cid: number | ''; tag?: number | string }) {
  const here = useHere()
  const search = useDraft({ words: '', district: '' }, 'search')
  /** Where the user is, unless they have said where else they look. */
  const district = computed(() => {
    if (search.district || here.lng === '') return search.district || homeCityName
    return (here.address?.city === homeCityName && here.address.district) || homeCityName
  })

  let keyword = ''
  const list = usePagedList(
    async (page, place) => {
      // What is typed meanwhile is no word of this list's later pages.
      if (page === 1) keyword = search.words.trim()
      const { mode, ...rest } = narrowed()
      const city = district.value === homeCityName ? '' : district.value
      const fields = { page, limit: 10, ...place, keyword, ...MODES[mode], city, ...rest }
      return withRows(await v1.GetBalllist<Paged<VenueRow>>(fields), measuredFrom(place))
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
