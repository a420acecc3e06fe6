import { lay } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import ReportSheet from './ReportSheet.vue'

/** What is wrong with a post, a comment or somebody. */
export interface Report {
  /** Place of its reason, from 1. */
  type: number
  content: string
}

/**
 * Lets people report something; what they have written stays with the page until it is sent. `send` answers what the
 * servers say to it, `incomplete` is said when anything is missing, where the page has words of its own.
 */
export function useReportSheet() {
  const report = useDraft<Report>({ type: 0, content: '' }, 'report')
  return async (send: (report: Report) => Promise<string>, incomplete?: string) => {
    if (await lay<true>(ReportSheet, { report, send, incomplete })) Object.assign(report, { type: 0, content: '' })
  }
}
