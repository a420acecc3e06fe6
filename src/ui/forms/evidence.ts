import { onUnmounted, shallowRef, watch } from 'vue'
import type { ReportFile } from '@/core/field-report-store'
import { useDraft } from '@/platform/pages'
import { useUpload, type KeptFile } from './upload'

/** So long (ms) a report waits for its files. Then it goes, and they follow. */
const PATIENCE = 10_000

/**
 * Photos and one film that go with what is reported on a race day: `<EvidenceField>` shows them. Nobody waits for what
 * is still on its way.
 */
export function useEvidence({ films = true } = {}) {
  // A report that was refused comes back with files that had not been sent yet.
  const draft = useDraft({ files: [] as ReportFile[] }, 'evidence')
  const isKept = (file: ReportFile): file is ReportFile & KeptFile => !!file.url
  const start = draft.files.filter(isKept).map(({ kind, url }) => ({ kind, url }))
  const unsent = draft.files.filter(file => !isKept(file))
  const uploads = useUpload({ to: 'race', video: films ? 'beside' : undefined, start })
  for (const { kind, path } of unsent) void uploads.take(kind, [path])
  watch(
    () => uploads.files.map(({ kind, path, stored }) => ({ kind, path, url: stored?.url })),
    files => (draft.files = files),
  )

  const isSlow = shallowRef(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(
    () => uploads.busy,
    isBusy => {
      clearTimeout(timer)
      isSlow.value = false
      if (isBusy) timer = setTimeout(() => (isSlow.value = true), PATIENCE)
    },
    { immediate: true },
  )
  onUnmounted(() => clearTimeout(timer))

  return {
    uploads,
    /**
     * What has arrived, in that order, and then what follows. As long as nothing has, there is nothing to send yet, unless
     * the network is gone or slow.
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
