import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'
import { readRecord, usePage } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { blankReport, type ViolationReport } from './violation'

/** Loads the report that the page's query describes in the parameter `name`. */
export function useReportFromQuery(name: string) {
  const key = readRecord<Partial<ViolationReport>>(usePage().query[name]) ?? {}
  const { match_id, id, per_type, status } = key
  return useContent(async () =>
    parseRecord(await addon.getReportDetail({ match_id, id, per_type, status }), {
      ...blankReport,
      status: Number(status) || 0,
    }),
  )
}
