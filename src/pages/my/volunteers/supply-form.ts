import type { Reply } from '@/core/api/client'
import { addon } from '@/core/api/addon'
import { siteCode } from '@/core/code-texts'
import { isSameText } from '@/core/look-up'
import { listOf, newest, take } from '@/core/records'
import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { useDraft, usePage } from '@/platform/pages'
import { scan } from '@/platform/scanner'
import { readStorage, writeStorage } from '@/platform/storage'
import { useCreation } from '@/ui/actions/creation'
import { oneAtATime } from '@/ui/actions/guards'
import { pickRecord } from '@/ui/forms/pickers'
import { loaded, useContent, type Content } from '@/ui/page/content'

interface Choice {
  id: number | string
  title: string
}

/** Goods of a supply point, in whatever list. */
export interface SupplyRow {
  id: number
  s_title: string
  c_title: string
  l_title: string
  specs: string
  number: number | string
  /** What is counted one by one may have none. */
  unit: string | null
  status: number | string
}

export const amountOf = ({ number, unit }: SupplyRow) => `${number}${unit ?? ''}`
export const suppliesOf = (row: SupplyRow) => `${row.l_title} ${amountOf(row)}`

/** What a supply point says of its goods. */
export interface Supplied {
  list_id: number | string
  site: string
  number: string
  remarks: string
}

interface Way {
  send(supplied: Supplied): Promise<Reply>
  /** What was sent before, the newest first. */
  list(): Promise<SupplyRow[]>
  /** What that list is called. */
  where: string
}

/** The sign that this phone has read last: most people stay at one supply point all day. */
const SITE = 'siteInfo'
function lastSite() {
  const parts = readStorage<unknown>(SITE)
  return siteCode.read(Array.isArray(parts) ? parts.join('-') : '')
}

/** Which goods of which supply point, and how many. */
export function useSupplyForm({ send, list, where }: Way) {
  const { back } = usePage()
  const draft = useDraft({
    site: lastSite(),
    category: undefined as Choice | undefined,
    material: undefined as Choice | undefined,
    number: '',
    remarks: '',
  })

  // Each belongs to what is chosen above it, and goes with that.
  const categories = useContent(
    async () => {
      const repair_id = draft.site.id
      return repair_id ? await listOf(addon.spotCategory<Choice[]>({ repair_id })) : []
    },
    { about: () => draft.site },
  )
  const materials = useContent(
    async () => {
      const { site, category } = draft
      if (!category) return []
      return await listOf(addon.spotMaterial<Choice[]>({ repair_id: site.id, category_id: category.id }))
    },
    { about: () => [draft.site, draft.category] },
  )
  const details = useContent(
    async () => {
      const blank = { specs: '', unit: '' }
      return draft.material ? take(await addon.materialDetails({ list_id: draft.material.id }), blank) : blank
    },
    { about: () => draft.material },
  )

  const readSite = oneAtATime(async () => {
    const text = await scan()
    if (!text) return
    writeStorage(SITE, text.split('-'))
    Object.assign(draft, { site: siteCode.read(text), category: undefined, material: undefined })
  })

  async function pickFrom(choices: Content<Choice[]>, title: string, first: string) {
    const rows = await loaded(choices)
    if (rows.length) return pickRecord(rows, choice => choice.title, title)
    toast(first)
    return undefined
  }
  async function pickCategory() {
    const category = await pickFrom(categories, '物资分类', draft.site.id ? '这个点位没有物资' : '请先扫描点位二维码')
    if (category) Object.assign(draft, { category, material: undefined })
  }
  async function pickMaterial() {
    draft.material = (await pickFrom(materials, '物资名称', '请先选择物资分类')) ?? draft.material
  }

  /** An entry whose reply got lost is the newest that looks like it, unless somebody else has said the same. */
  const create = useCreation(() => ({
    where,
    shared: true,
    by: [draft.material?.title, draft.number],
    create() {
      const { site, material, remarks, number } = draft
      return send({ list_id: material?.id ?? '', site: site.id, number, remarks })
    },
    find: async (material, number) =>
      newest(await list(), row => isSameText(row.l_title, material) && Number(row.number) === Number(number)),
  }))

  return {
    draft,
    details,
    readSite,
    pickCategory,
    pickMaterial,
    /** The form and the menu below it close, and the workbench shows the task in hand. */
    async submit() {
      const made = await create()
      if (!made) return
      toast(made.msg || '已经提交成功')
      back(2)
      events.emit('tabStatus', 0)
    },
  }
}
export type SupplyForm = ReturnType<typeof useSupplyForm>
