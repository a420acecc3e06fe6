import { keepFile, readFile } from './files'

export interface HttpResponse<Body = unknown> {
  statusCode: number
  /** Names in lower case. */
  header: Record<string, string>
  data: Body
}

/** No answer reached the app, or none that says what has come of the request. */
export class HttpFailure extends Error {
  constructor(
    readonly errMsg: string,
    /** With these servers put it off: nothing has come of it. Empty from broken ones. The network is there then. */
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
/** One without a value is not sent. */
export type Header = Record<string, string | undefined>
type Progress = (percent: number, done: number, total: number) => void

const putOff = new Set<() => unknown>()

/**
 * For what a lost network has only put off: runs it once another try makes sense, however often it was put off. Where
 * somebody waits for it, that is soon.
 */
export function tryLater(run: () => unknown, wait = 10_000) {
  if (putOff.has(run)) return
  putOff.add(run)
  const tryNow = () => {
    putOff.delete(run)
    void run()
  }
  if (navigator.onLine) setTimeout(tryNow, wait)
  else addEventListener('online', tryNow, { once: true })
}

/** So many ms rests what the servers themselves won't take: over and over again it would only use up the user's data. */
export const restMsAfter = (tries: number) => 10_000 * 3 ** Math.min(5, tries)

/** How long the other side may stay silent, in ms: what is long under way, but moves, may take its time. */
const PATIENCE = 60_000
/** In bytes a ms. Browsers call sent what the phone still holds: so slowly may that go out. */
const SLOWEST = 5

/** Any answer resolves, whatever its status. Fields travel in the query of a GET, else as the content type says. */
export async function request<Body = unknown>(options: {
  url: string
  method?: 'GET' | 'POST'
  header?: Header
  data?: Fields
  signal?: AbortSignal
}): Promise<HttpResponse<Body>> {
  const { method = 'GET', data = {} } = options
  const header: Header = { 'content-type': 'application/json', ...inLowerCase(options.header) }
  // A blank goes as %20: not every server reads "+" as one.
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
  return { ...answer, data: decoded(answer.data as string) as Body }
}

/** Sends a kept file as a form; the reply's body stays text. */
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
  // The browser names the content type itself, with the mark that parts the fields.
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
  return { statusCode, tempFilePath: await keepFile(data as Blob, name) }
}

let underWay = 0
/** Whether anybody waits for an answer. */
export const isAsking = () => underWay > 0

interface Sending {
  url: string
  method: string
  header?: Header
  body?: XMLHttpRequestBodyInit
  answer: 'text' | 'blob'
  signal?: AbortSignal
  onProgress?: Progress
}

function send({ url, method, header = {}, body, answer, signal, onProgress }: Sending) {
  underWay++
  return new Promise<HttpResponse>((resolve, reject) => {
    const fail = (reason: string) => reject(new HttpFailure(`request:fail ${reason}`))
    if (signal?.aborted) return fail('abort')

    const call = new XMLHttpRequest()
    const start = performance.now()
    const moved = ({ loaded, total }: ProgressEvent) => {
      call.timeout = performance.now() - start + PATIENCE + (body ? total / SLOWEST : 0)
      onProgress?.(total ? Math.floor((loaded / total) * 100) : 0, loaded, total)
    }
    try {
      call.open(method, url)
    } catch {
      return fail('invalid url')
    }
    call.responseType = answer
    call.timeout = PATIENCE
    for (const [name, value] of Object.entries(header)) if (value !== undefined) call.setRequestHeader(name, value)
    if (answer === 'blob') call.onprogress = moved
    else if (body) call.upload.onprogress = moved
    call.onload = () => resolve({ statusCode: call.status, header: readHeader(call), data: call.response })
    call.onerror = () => fail('网络连接失败')
    call.ontimeout = () => fail('网络连接超时')
    call.onabort = () => fail('abort')
    signal?.addEventListener('abort', () => call.abort())
    call.send(body)
  }).finally(() => underWay--)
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

/** Fields as they travel in a query or a form: without a value they stay at home, records go as JSON. */
const pairs = (fields: Fields) =>
  new URLSearchParams(
    Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, isRecord(value) ? JSON.stringify(value) : String(value)]),
  )

const isRecord = (value: unknown): boolean =>
  Array.isArray(value) ? value.some(isRecord) : typeof value === 'object' && value !== null

/** A reply as it is meant: what its JSON says, else the text itself. */
export function decoded(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
