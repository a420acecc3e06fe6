import { watchEffect } from 'vue'
import type { Paged } from '@/core/api/client'
import { isSameText } from '@/core/api/look-up'
import { newest } from '@/core/api/records'
import { usePage } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { withRows } from '@/ui/lists/paged-list'
import { useUpload, type DraftFile } from '@/ui/forms/upload'
import type { Pictures } from './pictures'

/** Feedback or a report that the user has sent to the shop's staff. */
export interface UserFeedback {
  id: number
  content: string
  images: Pictures
  createtime: number
  /** The staff's answer, if there is one. */
  reply?: string | null
}

interface FeedbackOptions<Draft> {
  /** What was sent. The success page shows a text for each type. */
  type: 'feedback' | 'complaint'
  draft: Draft
  send(images: string[]): Promise<unknown>
  list(): Promise<Paged<UserFeedback>>
  /** Name of the page that lists what the user has sent. Messages tell the user to look there. */
  where: string
}

export const MAX_PICTURES = 8

/** Sends feedback or a report with pictures, but never twice, and then replaces the form by the success page. */
export function useFeedbackForm<Draft extends { content: string; files: DraftFile[] }>({
  type,
  draft,
  send,
  list,
  where,
}: FeedbackOptions<Draft>) {
  const { replace } = usePage()
  const uploads = useUpload({ to: 'shop', max: MAX_PICTURES, start: draft.files })
  watchEffect(() => (draft.files = uploads.kept))

  const create = useCreation(() => ({
    where,
    by: [draft.content, uploads.urls],
    create: async () => (await send(uploads.urls), true),
    // If the user hasn't sent anything before, the servers may reply without a list.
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
