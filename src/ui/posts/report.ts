import { openOverlay } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import ReportSheet from './ReportSheet.vue'

/** A report about a post, a comment or a person. */
export interface ContentReport {
  /** Number of the chosen reason, from 1; 0 until one is chosen. */
  type: number
  content: string
}

/**
 * Lets the user report something. The text stays a draft of the page until it is sent. `send` returns the servers'
 * message. `incomplete` replaces the usual messages for missing fields.
 */
export function useReportSheet() {
  const report = useDraft<ContentReport>({ type: 0, content: '' }, 'report')
  return async (send: (report: ContentReport) => Promise<string>, incomplete?: string) => {
    if (await openOverlay<true>(ReportSheet, { report, send, incomplete }))
      Object.assign(report, { type: 0, content: '' })
  }
}
