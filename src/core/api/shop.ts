import { busy, toast } from '@/platform/dialogs'
import { decoded, request, upload, type HttpFailure, type HttpResponse } from '@/platform/http'
import { config } from '../config'
import { NoReply } from '../reply'
import { session } from '../session'

/** A sign of waiting stays at least this long, in ms, so that it can be read. */
const TIP_TIME = 500

interface Call<Data> {
  /** Path from the root of the shop's endpoints, with its leading "/". */
  url: string
  data?: object
  /** Says what is being waited for. */
  loadingTip?: string
  success?(data: Data): void
  /** Without it, the user is told the reason. */
  fail?(failure: ShopFailure): void
}

interface UploadCall<Data> extends Call<Data> {
  filePath: string
  name: string
  formData?: object | null
}

/** The shop refused, or nothing came. The message is the shop's own, if it sent one. */
export class ShopFailure extends NoReply {
  constructor(
    message: string,
    readonly answer?: HttpResponse,
  ) {
    super(message)
  }
}

/** The shop's endpoints. What they answer goes to `success`, and to whoever awaits the call. */
export const $apis = {
  get: <Data>(call: Call<Data>) => settle(call, send('GET', call)),
  post: <Data>(call: Call<Data>) => settle(call, send('POST', call)),
  upload: <Data>(call: UploadCall<Data>) => settle(call, sendFile(call)),
}

const send = (method: 'GET' | 'POST', { url, data }: Call<never>) =>
  request({ url: config.appurl + url, method, header: { token: session.vuex_token }, data: { ...data } })

/** Files may go straight to a store outside, which has no business with the session. */
async function sendFile({ url, filePath, name, formData, data }: UploadCall<never>) {
  const address = new URL(url.startsWith('/') ? config.appurl + url : url, location.href)
  const isOurs = address.origin === new URL(config.appurl, location.href).origin
  const answer = await upload({
    url: address.href,
    filePath,
    name,
    formData: { ...(formData ?? data) },
    header: isOurs ? { token: session.vuex_token } : {},
  })
  return { ...answer, data: decoded(answer.data) }
}

function settle<Data>({ loadingTip, success, fail = tell }: Call<Data>, sent: Promise<HttpResponse>) {
  if (loadingTip) void showWaiting(loadingTip, sent)
  const result = sent.then(read<Data>, (failure: HttpFailure) => {
    throw new ShopFailure(failure.reason)
  })
  result.then(success, (failure: ShopFailure) => {
    if (failure.message !== 'abort') fail(failure)
  })
  return result
}

function read<Data>(answer: HttpResponse) {
  const body = answer.data as { success?: boolean; msg?: string; data: Data } | null
  if (answer.statusCode >= 200 && answer.statusCode <= 401 && body?.success === true) return body.data
  throw new ShopFailure(body?.msg || '网络请求错误！', answer)
}

const tell = (failure: ShopFailure) => toast(failure.message)

async function showWaiting(tip: string, sent: Promise<unknown>) {
  const end = busy(tip)
  const start = performance.now()
  await sent.catch(() => {})
  setTimeout(end, TIP_TIME - (performance.now() - start))
}
