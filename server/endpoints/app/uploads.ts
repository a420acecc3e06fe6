import { endpoints, refuse, say, type EndpointCall } from '../../api'
import { files } from '../../data/files'

/** Stores an uploaded file. Some pages read its path, others its full address. */
async function storeUpload({ files: [file], request }: Pick<EndpointCall, 'files' | 'request'>) {
  if (!file) refuse('未上传文件')
  const result = await files.store(file)
  if ('fault' in result) refuse(result.fault)
  return { url: result.path, fullurl: new URL(result.path, request.url).href }
}

const upload = async (call: EndpointCall) => say('上传成功', await storeUpload(call))

export default endpoints({
  'POST /api/Common/upload': upload,
  'POST /addons/match/Combined/leaveImage': upload,
  'POST /addons/match/Combined/leaveImages': upload,
  'POST /addons/match/Combined/Video': upload,

  'GET /api/fenwshop/common/uploadData': () => ({
    uploadurl: '/fenwshop/common/upload',
    storage: 'local',
    multipart: null,
  }),
  'POST /api/fenwshop/common/upload': upload,
})
