import { watchEffect } from 'vue'
import { v1 } from '@/core/api/v1'
import { oss } from '@/core/content/images'
import { parseRecord } from '@/core/api/records'
import { toast } from '@/platform/dialogs'
import { usePageStyle } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { previewPictures } from '@/ui/pictures/viewer'

const BLANK = {
  ...{ star_time: '', end_time: '', lottery_time: '', selectSpellNum: 0 },
  ...{ rule_remark: '', jackpot_image: '', selectSpell: undefined as unknown },
  ...{ indexpage_bgimage: '', spellbgimage: '', finish_spellbgimage: '', drawbgimage: '' },
}
export type Puzzle = typeof BLANK

export const usePuzzle = (id: string) =>
  useContent(async () => parseRecord(await v1.spellActivityDetail({ id }), BLANK))

/** Shows the event's own picture behind the page, if it has one. */
export function useBackdrop(picture: () => string | undefined) {
  const style = usePageStyle()
  watchEffect(() => {
    const path = picture()
    style({ background: path ? `center / cover url(${JSON.stringify(oss(path))})` : undefined })
  })
}

export const showPrizePool = ({ jackpot_image }: Puzzle) =>
  jackpot_image ? previewPictures([oss(jackpot_image)]) : toast('奖池还没有公布')
