import { watchEffect } from 'vue'
import type { Paged } from '@/core/api/client'
import { isSameText } from '@/core/look-up'
import { newest } from '@/core/records'
import { usePage } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { withRows } from '@/ui/lists/paged-list'
import { useUpload, type KeptFile } from '@/ui/forms/upload'
import type { Pictures } from './pictures'

/** What the shop's staff have been told, as their list has it. */
export interface Told {
  id: number
  content: string
  images: Pictures
  createtime: number
  /** What was answered, if anything was. */
  reply?: string | null
}

interface Telling<Draft> {
  /** What is told, by the name that `page/success` has for it. */
  type: 'feedback' | 'complaint'
  draft: Draft
  send(images: string[]): Promise<unknown>
  list(): Promise<Paged<Told>>
  /** The page with that list. */
  where: string
}

export const MAX_PICTURES = 8

/** Tells the shop's staff something with pictures, once: the end of it takes the place of the form. */
export function useTelling<Draft extends { content: string; files: KeptFile[] }>({
  type,
  draft,
  send,
  list,
  where,
}: Telling<Draft>) {
  const { replace } = usePage()
  const uploads = useUpload({ to: 'shop', max: MAX_PICTURES, start: draft.files })
  watchEffect(() => (draft.files = uploads.kept))

  const create = useCreation(() => ({
    where,
    by: [draft.content, uploads.urls],
    create: async () => (await send(uploads.urls), true),
    // Before somebody has told anything, the servers may answer no list at all.
    find: async (content, images) =>
      newest(
        withRows(await list(), told => told).data,
        told => isSameText(told.content, content) && String(told.images ?? '') === String(images),
      ),
  }))

  async function submit() {
    if (!(await uploads.ready())) return
    if (await create()) replace('/pages/page/success', { type }, { isDone: true })
  }
  return { uploads, submit }
}
