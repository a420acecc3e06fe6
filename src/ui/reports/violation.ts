import { inBackground } from '@/core/api/failures'
import { busy } from '@/platform/dialogs'
import { useDraft } from '@/platform/pages'
import { useEvidence } from '@/ui/forms/evidence'
import { useForm } from '@/ui/forms/form'
import { pickRecord } from '@/ui/forms/pickers'
import { refreshViolationKinds, readViolationKinds } from './violation-kinds'

/** A report about a runner who broke the rules, and the decision on it. */
export const blankReport = {
  id: 0,
  match_id: 0,
  /** Who has reported the violation: 3 for a runner, otherwise the `class` of the staff member's duty. */
  per_type: 0,
  status: 0,
  status_text: '',
  player_num: '',
  penalty_name: '',
  createtime_text: '',
  vio_content: '',
  image: { images: [''] },
  videos: '',
  arb_content: '',
  set_content: '',
  publisher_id: 0,
}
export type ViolationReport = typeof blankReport

export const reportStates = ['待仲裁', '仲裁通过', '仲裁驳回', '判罚通过', '判罚驳回']
/** Stands for all states when lists are requested. */
export const ANY_STATE = 5

/** The fields of a report that its page needs to load it. */
export const reportQuery = ({ match_id, id, per_type, status }: ViolationReport) => ({ match_id, id, per_type, status })

const STILL_UPLOADING = '未上传或正在上传视频或图片，请稍后再试'

/** The form to report a violation. With `arbitrates`, for referees, it also asks for their decision. */
export function useViolationForm({
  missing = STILL_UPLOADING,
  arbitrates = false,
}: { missing?: string; arbitrates?: boolean } = {}) {
  const blank = { player_num: '', pen_type: 0, penalty_name: '', vio_content: '', evidence: '', arb_content: '' }
  const draft = useDraft(blank, 'violation')
  const evidence = useEvidence()
  /** Whether there is evidence. Reports may be sent before it is uploaded; an arbitration waits for the upload. */
  const hasProof = () => evidence.files().some(({ url }) => !!url || !arbitrates)
  const form = useForm(draft, {
    player_num: '选手号码不能为空',
    pen_type: '举报类型不能为空',
    vio_content: [text => !!text, '举报详情不能为空'],
    evidence: () => (hasProof() ? undefined : evidence.uploads.files.length ? STILL_UPLOADING : missing),
    arb_content: [text => !arbitrates || !!text, '仲裁内容不能为空'],
  })
  if (arbitrates) form.awaits('evidence', evidence.uploads)

  void inBackground(refreshViolationKinds)
  async function pickKind() {
    if (!readViolationKinds().length) await refreshViolationKinds().finally(busy())
    const kind = await pickRecord(readViolationKinds(), ({ penalty_name }) => penalty_name, '举报类型')
    if (kind) Object.assign(draft, { pen_type: kind.id, penalty_name: kind.penalty_name })
  }

  return {
    form,
    evidence,
    arbitrates,
    pickKind,
    /** The report in the format of the endpoints, without the evidence. */
    words: () => ({ player_num: draft.player_num, pen_type: draft.pen_type, vio_content: draft.vio_content }),
  }
}
export type ViolationForm = ReturnType<typeof useViolationForm>
