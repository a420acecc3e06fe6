import { endpoints, say } from '../../api'
import {
  addCertificate,
  certificateOf,
  certificatesOf,
  removeCertificate,
  type Certificate,
} from '../../data/events/certificates'

const recordOf = ({ id, isIssued, image, event, group, time, result }: Certificate) => ({
  id,
  type: Number(isIssued),
  image_text: image,
  match: event,
  batch: group,
  time,
  content: result,
})

/** Certificates that the city has issued, and those that users have added. */
export default endpoints({
  'GET /addons/match/result/index': ({ user }) => certificatesOf(user.id).map(recordOf),
  'GET /addons/match/result/info': ({ user, fields }) => recordOf(certificateOf(user.id, Number(fields.id))),
  'GET /addons/match/result/del': ({ user, fields }) => {
    removeCertificate(user.id, Number(fields.id))
    return say('删除成功')
  },
  'POST /addons/match/result/add': ({
    user,
    fields: { match = '', batch = '', time = '', content = '', image = '' },
  }) => {
    addCertificate(user.id, { event: match, group: batch, time, result: content, image })
    return say('上传成功')
  },
})
