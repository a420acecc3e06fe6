import { watch } from 'vue'
import type { ReportFile } from '@/core/field-reports'
import { useDraft } from '@/platform/pages'
import { useUpload, type KeptFile } from './upload'

/**
 * Photos and one film that go with what is reported on a race day: `<EvidenceField>` shows them. Nobody waits for what
 * is still on its way.
 */
export function useEvidence({ films = true } = {}) {
  const draft = useDraft({ files: [] as KeptFile[] }, 'evidence')
  const uploads = useUpload({ to: 'race', video: films ? 'beside' : undefined, start: draft.files })
  watch(
    () => uploads.kept,
    kept => (draft.files = kept),
  )
  return {
    uploads,
    /** What has arrived, in that order. Without a network it is all that was picked, and follows later. */
    files(): ReportFile[] {
      const arrived = uploads.files.filter(({ stored }) => stored).sort((a, b) => a.arrival - b.arrival)
      const isCutOff = !navigator.onLine || uploads.files.some(({ failed }) => failed)
      const sent = arrived.length || !isCutOff ? arrived : uploads.files
      return sent.map(({ kind, path, stored }) => ({ kind, path, url: stored?.url }))
    },
  }
}
export type Evidence = ReturnType<typeof useEvidence>
