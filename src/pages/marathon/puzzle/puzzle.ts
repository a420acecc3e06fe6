import { v1 } from '@/core/api/v1'
import { oss } from '@/core/images'
import { take } from '@/core/records'
import { toast } from '@/platform/dialogs'
import { useContent } from '@/ui/content'
import { previewPictures } from '@/ui/viewer'

const BLANK = {
  ...{ star_time: '', end_time: '', lottery_time: '', selectSpellNum: 0 },
  ...{ rule_remark: '', jackpot_image: '', selectSpell: undefined as unknown },
}
export type Puzzle = typeof BLANK

export const usePuzzle = (id: string) => useContent(async () => take(await v1.spellActivityDetail({ id }), BLANK))

export const showPool = ({ jackpot_image }: Puzzle) =>
  jackpot_image ? previewPictures([oss(jackpot_image)]) : toast('奖池还没有公布')
