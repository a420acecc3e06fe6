import { endpoints, refuse, say, type EndpointCall } from '../../api'
import { files } from '../../data/files'

/** Stores an uploaded file. Some pages read its path, others its full address. */
async function keep({ files: [file], request }: Pick<EndpointCall, 'files' | 'request'>) {
  if (!file) refuse('未上传文件')
  const result = await files.keep(file)
  if ('fault' in result) refuse(result.fault)
  return { url: result.path, fullurl: new URL(result.path, request.url).href }
}

const store = async (call: EndpointCall) => say('上传成功', await keep(call))

export default endpoints({
  'POST /api/Common/upload': store,
  'POST /addons/match/Combined/leaveImage': store,
  'POST /addons/match/Combined/leaveImages': store,
  'POST /addons/match/Combined/Video': store,

  'GET /api/fenwshop/common/uploadData': () => ({
    uploadurl: '/fenwshop/common/upload',
    storage: 'local',
    multipart: null,
  }),
  'POST /api/fenwshop/common/upload': store,
})
