import { readFile, storeFile } from './files'

export interface HttpResponse<Body = unknown> {
  statusCode: number
  /** Names in lower case. */
  header: Record<string, string>
  data: Body
}

/** Thrown if a request gets no reply, or a reply without a result. */
export class HttpFailure extends Error {
  constructor(
    readonly errMsg: string,
    /**
     * The servers' message, if they were too busy to handle the request. Empty if the reply is unusable, as from broken
     * servers. Undefined if there was no reply.
     */
    readonly words?: string,
  ) {
    super(errMsg)
  }

  /** What to tell the user. */
  get reason() {
    return this.errMsg.replace(/^request:fail */, '')
  }
}

export type Fields = Record<string, unknown>
/** Entries without a value are not sent. */
export type Header = Record<string, string | undefined>
type Progress = (percent: number, done: number, total: number) => void

const plannedRetries = new Set<() => unknown>()

/**
 * Plans a retry after a failure of the network: in `wait` ms or, if the phone is offline, once it is online again. If
 * the same function is planned already, nothing happens. Use a shorter `wait` if the user is waiting.
 */
export function tryLater(run: () => unknown, wait = 10_000) {
  if (plannedRetries.has(run)) return
  plannedRetries.add(run)
  const tryNow = () => {
    plannedRetries.delete(run)
    void run()
  }
  if (navigator.onLine) setTimeout(tryNow, wait)
  else addEventListener('online', tryNow, { once: true })
}

/**
 * Pause in ms before the next try, for requests that the servers reject again and again. It grows with each try, to
 * save the user's mobile data.
 */
export const retryPauseMs = (tries: number) => 10_000 * 3 ** Math.min(5, tries)

/** A request fails after this time without progress. As long as data moves, a large file may take longer. */
const MAX_STANDSTILL_MS = 60_000
/** Browsers report data as sent while the phone is still sending them. So the time limit allows for this low speed. */
const SLOWEST_UPLOAD_BYTES_PER_MS = 5

/**
 * Sends a request. Resolves with any reply, whatever its status. Fields are sent in the query of a GET, otherwise in
 * the body, in the format of the content type.
 */
export async function request<Body = unknown>(options: {
  url: string
  method?: 'GET' | 'POST'
  header?: Header
  data?: Fields
  signal?: AbortSignal
}): Promise<HttpResponse<Body>> {
  const { method = 'GET', data = {} } = options
  const header: Header = { 'content-type': 'application/json', ...inLowerCase(options.header) }
  // Spaces are sent as %20, as not every server reads "+" as a space.
  const fields = pairs(data).toString().replaceAll('+', '%20')
  const isForm = header['content-type']?.includes('urlencoded')
  const answer = await send({
    ...options,
    method,
    header,
    url: method === 'GET' && fields ? options.url + (options.url.includes('?') ? '&' : '?') + fields : options.url,
    body: method === 'GET' ? undefined : isForm ? fields : JSON.stringify(data),
    answer: 'text',
  })
  return { ...answer, data: parseJsonOrText(answer.data as string) as Body }
}

/** Uploads a stored file as a form. The body of the reply is returned as text. */
export async function upload(options: {
  url: string
  filePath: string
  name: string
  formData?: Fields
  header?: Header
  onProgress?: Progress
  signal?: AbortSignal
}): Promise<HttpResponse<string>> {
  const file = await readFile(options.filePath)
  if (!file) throw new HttpFailure('request:fail 文件不见了')
  const form = new FormData()
  for (const [name, value] of pairs(options.formData ?? {})) form.append(name, value)
  form.append(options.name, file, options.filePath.split('/').at(-1))
  // The browser sets the content type itself, as it contains the text that separates the fields.
  const header = { ...inLowerCase(options.header), 'content-type': undefined }
  const answer = await send({ ...options, method: 'POST', header, body: form, answer: 'text' })
  return { ...answer, data: answer.data as string }
}

export async function download(options: {
  url: string
  header?: Header
  onProgress?: Progress
  signal?: AbortSignal
}): Promise<{ statusCode: number; tempFilePath: string }> {
  const { statusCode, data } = await send({ ...options, method: 'GET', answer: 'blob' })
  const name = new URL(options.url, location.href).pathname.split('/').at(-1)
  return { statusCode, tempFilePath: await storeFile(data as Blob, name) }
}

let openRequestCount = 0
/** Whether any request is waiting for its reply. */
export const hasOpenRequests = () => openRequestCount > 0

interface RequestToSend {
  url: string
  method: string
  header?: Header
  body?: XMLHttpRequestBodyInit
  answer: 'text' | 'blob'
  signal?: AbortSignal
  onProgress?: Progress
}

function send({ url, method, header = {}, body, answer, signal, onProgress }: RequestToSend) {
  openRequestCount++
  return new Promise<HttpResponse>((resolve, reject) => {
    const fail = (reason: string) => reject(new HttpFailure(`request:fail ${reason}`))
    if (signal?.aborted) return fail('abort')

    const call = new XMLHttpRequest()
    const start = performance.now()
    const moved = ({ loaded, total }: ProgressEvent) => {
      call.timeout = performance.now() - start + MAX_STANDSTILL_MS + (body ? total / SLOWEST_UPLOAD_BYTES_PER_MS : 0)
      onProgress?.(total ? Math.floor((loaded / total) * 100) : 0, loaded, total)
    }
    try {
      call.open(method, url)
    } catch {
      return fail('invalid url')
    }
    call.responseType = answer
    call.timeout = MAX_STANDSTILL_MS
    for (const [name, value] of Object.entries(header)) if (value !== undefined) call.setRequestHeader(name, value)
    if (answer === 'blob') call.onprogress = moved
    else if (body) call.upload.onprogress = moved
    call.onload = () => resolve({ statusCode: call.status, header: readHeader(call), data: call.response })
    call.onerror = () => fail('网络连接失败')
    call.ontimeout = () => fail('网络连接超时')
    call.onabort = () => fail('abort')
    signal?.addEventListener('abort', () => call.abort())
    call.send(body)
  }).finally(() => openRequestCount--)
}

const readHeader = (call: XMLHttpRequest) =>
  Object.fromEntries(
    call
      .getAllResponseHeaders()
      .split('\r\n')
      .filter(Boolean)
      .map(line => [line.slice(0, line.indexOf(':')).toLowerCase(), line.slice(line.indexOf(':') + 1).trim()]),
  )

const inLowerCase = (header: Header = {}) =>
  Object.fromEntries(Object.entries(header).map(([name, value]) => [name.toLowerCase(), value]))

/** Fields as they are sent in a query or a form. Those without a value are left out, and records are sent as JSON. */
const pairs = (fields: Fields) =>
  new URLSearchParams(
    Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, isRecord(value) ? JSON.stringify(value) : String(value)]),
  )

const isRecord = (value: unknown): boolean =>
  Array.isArray(value) ? value.some(isRecord) : typeof value === 'object' && value !== null

/** Parses a reply as JSON. If it isn't JSON, returns the text itself. */
export function parseJsonOrText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
