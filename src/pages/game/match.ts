import { parseList } from '@/core/api/records'

/** A pack of goods that users can choose in a group. Its id and title are those of its `material`. */
interface PackRow {
  price: string
  material: { id: number; title: string; address: string } | null
}

export interface Group {
  id: number
  name: string
  /** Number of people who have signed up, out of `people_num` places. */
  player_num: number
  people_num: number
  batch_material: PackRow[] | null
}

/** A match's record with default values, as its page uses it. */
export const matchBlank = {
  id: 0,
  title: '',
  cover: '',
  introduction: '',
  images: [] as string[],
  /** Start and end of the sign-up, and start of the match, in Unix seconds. */
  begintime: 0,
  endtime: 0,
  game_start_time: 0,
  /** "报名中" while users can sign up for the match. */
  info_status: '',
  is_cert: 0 as number | string,
  disclaimer: '',
  files: [] as { name: string; ext: string; url: string }[],
  match_content: '',
  batch: [] as Group[],
}

export const packsOf = (group?: Group) =>
  parseList(group?.batch_material).flatMap(({ material, price }) => {
    if (!material) return []
    const { id, title, address } = material
    return { id, tittle: title, site: address, price }
  })

/** The chosen row. If there is only one, it is chosen already. */
export const chosenOf = <Row extends { id: number }>(rows: Row[], id?: number) =>
  rows.length === 1 ? rows[0] : rows.find(row => row.id === id)
