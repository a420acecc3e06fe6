import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { checkRealName } from '@/core/account/real-name'
import { STEP_COEFFICIENTS_KEY } from '@/core/storage-keys'
import { onReturn, type PageNavigation } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { useToday } from '@/ui/page/clock'

/** Starts the background tasks of the home tab each time it opens, such as offering to continue a workout. */
export function startUp(page: PageNavigation) {
  setTimeout(() => inBackground(checkRealName), 500)
  void inBackground(noteSystemOption)

  const begun = import('./resume-unfinished').then(({ resumeUnfinished }) => resumeUnfinished(page))
  onReturn(async () => (await begun)(), useToday())

  void import('@/core/app/update').then(({ getServerNo }) => inBackground(() => getServerNo()))
}

const noteSystemOption = async () => writeStorage(STEP_COEFFICIENTS_KEY, await v1.getSystemOption())
