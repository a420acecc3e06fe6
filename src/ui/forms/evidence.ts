import { onUnmounted, shallowRef, watch } from 'vue'
import type { ReportFile } from '@/core/raceday/field-report-store'
import { useDraft } from '@/platform/pages'
import { useUpload, type DraftFile } from './upload'

/** After uploading for this long, a report no longer waits for its files. They follow later. */
const SLOW_UPLOAD_MS = 10_000

/**
 * Photos and one video that go with a report on a race day. `<EvidenceField>` shows them. The report doesn't wait until
 * all of them are uploaded.
 */
export function useEvidence({ allowsVideo = true } = {}) {
  // When the form of a refused report is opened again, some of its files may not have been uploaded yet.
  const draft = useDraft({ files: [] as DraftFile[] }, 'evidence')
  const uploads = useUpload({ to: 'race', video: allowsVideo ? 'beside' : undefined, start: draft.files })
  watch(
    () => uploads.kept,
    files => (draft.files = files),
  )

  const isSlow = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(
    () => uploads.busy,
    isBusy => {
      clearTimeout(timer)
      isSlow.value = false
      if (isBusy) timer = setTimeout(() => (isSlow.value = true), SLOW_UPLOAD_MS)
    },
    { immediate: true },
  )
  onUnmounted(() => {
    clearTimeout(timer)
    // The report uploads the files that are left. If the form went on, too, a video would take twice as long.
    for (const { sending } of uploads.files) sending.abort()
  })

  return {
    uploads,
    /**
     * Returns the files for the report: first the uploaded ones, in the order of their upload, then the others. The
     * list stays empty until one file is uploaded, but not if the phone is offline, or an upload is slow or has failed.
     */
    files(): ReportFile[] {
      const arrived = uploads.files.filter(({ stored }) => stored).sort((a, b) => a.arrival - b.arrival)
      const isCutOff = !navigator.onLine || isSlow.value || uploads.files.some(({ failed }) => failed)
      const sent = arrived.length || isCutOff ? [...arrived, ...uploads.files.filter(({ stored }) => !stored)] : []
      return sent.map(({ kind, path, stored }) => ({ kind, path, url: stored?.url }))
    },
  }
}
export type Evidence = ReturnType<typeof useEvidence>
