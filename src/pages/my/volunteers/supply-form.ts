import type { Reply } from '@/core/api/client'
import { addon } from '@/core/api/addon'
import { siteCode } from '@/core/content/code-texts'
import { isSameText } from '@/core/api/look-up'
import { listOrEmpty, newest, parseRecord } from '@/core/api/records'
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

/** Goods of a supply point: a row in the list of used or of requested goods. */
export interface SupplyRow {
  id: number
  s_title: string
  c_title: string
  l_title: string
  specs: string
  number: number | string
  /** May be missing for goods that are counted in pieces. */
  unit: string | null
  status: number | string
}

export const amountOf = ({ number, unit }: SupplyRow) => `${number}${unit ?? ''}`
export const supplyText = (row: SupplyRow) => `${row.l_title} ${amountOf(row)}`

/** What the form for goods of a supply point sends. */
export interface SupplyFormValues {
  list_id: number | string
  site: string
  number: string
  remarks: string
}

interface SupplyOptions {
  send(supplied: SupplyFormValues): Promise<Reply>
  /** Loads the goods that were reported or requested before, the newest first. */
  list(): Promise<SupplyRow[]>
  /** Name of the list that shows these goods, as the user sees it. */
  where: string
}

/** Storage key of the supply point that was scanned last, as most people stay at one all day. */
const SITE_KEY = 'siteInfo'
function lastSite() {
  const parts = readStorage<unknown>(SITE_KEY)
  return siteCode.read(Array.isArray(parts) ? parts.join('-') : '') ?? { id: '', name: '' }
}

/** The form for goods of a supply point: which goods, and how many. */
export function useSupplyForm({ send, list, where }: SupplyOptions) {
  const { back } = usePage()
  const draft = useDraft({
    site: lastSite(),
    category: undefined as Choice | undefined,
    material: undefined as Choice | undefined,
    number: '',
    remarks: '',
  })

  // Categories, materials and details each depend on the choices before them, and are loaded again when these change.
  const categories = useContent(
    async () => {
      const repair_id = draft.site.id
      return repair_id ? await listOrEmpty(addon.spotCategory<Choice[]>({ repair_id })) : []
    },
    { about: () => draft.site },
  )
  const materials = useContent(
    async () => {
      const { site, category } = draft
      if (!category) return []
      return await listOrEmpty(addon.spotMaterial<Choice[]>({ repair_id: site.id, category_id: category.id }))
    },
    { about: () => [draft.site, draft.category] },
  )
  const details = useContent(
    async () => {
      const blank = { specs: '', unit: '' }
      return draft.material ? parseRecord(await addon.materialDetails({ list_id: draft.material.id }), blank) : blank
    },
    { about: () => draft.material },
  )

  const readSite = oneAtATime(async () => {
    const text = await scan()
    if (!text) return
    const site = siteCode.read(text)
    if (!site) return toast('二维码无效', { icon: 'error' })
    writeStorage(SITE_KEY, text.split('-'))
    Object.assign(draft, { site, category: undefined, material: undefined })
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

  /**
   * Sends the form. If the reply gets lost, looks for the newest entry with the same amount of the same goods. That may
   * be another user's entry, so the user is asked.
   */
  const create = useCreation(() => ({
    where,
    name: `supply of ${draft.material?.id}`,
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
    /** Sends the form, goes back past the menu that led here, and shows the current task on the workbench. */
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
