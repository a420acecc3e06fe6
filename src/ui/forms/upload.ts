import { computed, reactive, watch } from 'vue'
import { isReplyLost } from '@/core/api/failures'
import { uploadTo, type FileKind, type UploadStore, type StoredFile } from '@/core/content/uploads'
import { oss } from '@/core/content/images'
import { choose, toast } from '@/platform/dialogs'
import { fileAddress } from '@/platform/files'
import { pickFiles } from '@/platform/pick'

/** A picture or video that is being uploaded, or already has been. */
interface PickedFile {
  id: number
  kind: FileKind
  path: string
  /** Address of the picture or video that its tile shows. Empty if the phone no longer has the file. */
  address: string
  /** Length of a video; undefined until its tile has loaded it. */
  seconds?: number
  percent: number
  failed: boolean
  stored?: StoredFile
  /** Position in the order in which the uploads finished. */
  arrival: number
  /** Ends the upload when the user removes the file: a video would hold up the next file for minutes. */
  sending: AbortController
}

/** A file of a form, as drafts store it. */
export interface DraftFile {
  kind: FileKind
  /** Where the file is on the phone. */
  path?: string
  /** Address of the file at the servers; undefined until it is uploaded. */
  url?: string
}

interface UploadOptions {
  to?: UploadStore
  max?: number
  /** A video may be picked too: in place of the pictures, or as one entry among them. */
  video?: 'instead' | 'beside'
  /** The files of the draft. Those that aren't on the server yet are uploaded. */
  start?: DraftFile[]
}

let lastId = 0
let arrivalCount = 0

/**
 * Files that the user picks for a form. They are uploaded as soon as they are picked, one at a time, and the form sends
 * only their addresses.
 */
export function useUpload({ to = 'main', max = 9, video, start = [] }: UploadOptions = {}) {
  const files = reactive<PickedFile[]>(
    start.map(({ kind, path = '', url }) =>
      url ? { ...entry(kind, url), address: oss(url), stored: { url, fullurl: url } } : entry(kind, path),
    ),
  )
  const kept = computed<DraftFile[]>(() => files.map(({ kind, path, stored }) => ({ kind, path, url: stored?.url })))
  const stored = (wanted: FileKind) =>
    files.flatMap(({ kind, stored }) => (stored && kind === wanted ? stored.url : []))

  const hasVideo = () => files.some(({ kind }) => kind === 'video')

  async function add() {
    const kind = await chooseKind()
    if (!kind) return
    if (kind === 'video' && hasVideo()) return toast('只可上传一个视频')
    const count = kind === 'video' ? 1 : max - files.length
    const paths = await pickFiles({ kind, count, seconds: kind === 'video' ? 60 : undefined, sharp: to === 'ocr' })
    if (!paths.length) return
    if (kind === 'video' && video === 'instead') files.length = 0
    const sendFile = uploadTo(to, kind)
    for (const path of paths) {
      files.push(entry(kind, path))
      void send(files.at(-1)!, sendFile)
    }
  }

  async function chooseKind(): Promise<FileKind | undefined> {
    if (!video) return 'picture'
    return (['picture', 'video'] as const)[await choose(['图片', '视频'], '选择上传类型')]
  }

  /**
   * Queue of the uploads, one at a time. On a weak network, parallel uploads would all take longer, and none would be
   * finished soon.
   */
  let line: Promise<unknown> = Promise.resolve()
  async function send(file: PickedFile, sendFile = uploadTo(to, file.kind)) {
    Object.assign(file, { failed: false, percent: 0 })
    void fileAddress(file.path).then(address => (file.address = address))
    const sent = line.then(() => (files.includes(file) ? sendNow(file, sendFile) : undefined))
    line = sent.catch(() => {})
    // Without this, `catch` above would hide an error that the user must be told of.
    await sent
  }

  async function sendNow(file: PickedFile, sendFile: ReturnType<typeof uploadTo>) {
    try {
      const stored = await sendFile(file.path, percent => (file.percent = percent), file.sending.signal)
      Object.assign(file, { stored, arrival: ++arrivalCount })
    } catch (error) {
      file.failed = true
      // If the connection was lost, only the tile of the file shows it. Other errors are also shown in a toast.
      if (!isReplyLost(error)) throw error
    }
  }

  // Before a reload, these files were picked but not uploaded.
  for (const file of files.filter(({ stored }) => !stored)) void send(file)

  const upload = reactive({
    files,
    kept,
    /** Whether no more files can be added. A video that replaces the pictures is the only file. */
    isFull: computed(() => files.length >= max || (video === 'instead' && hasVideo())),
    /** Addresses of the uploaded pictures, in the order shown. */
    urls: computed(() => stored('picture')),
    videoUrl: computed(() => stored('video')[0] ?? ''),
    /** Whether files are still being uploaded. */
    busy: computed(() => files.some(file => !file.stored && !file.failed)),
    /** Why a form can't be sent yet. */
    fault: computed(() =>
      files.some(({ failed }) => failed)
        ? '有文件没有上传成功'
        : files.every(({ stored }) => stored)
          ? undefined
          : '还在上传，请稍候',
    ),
    add,
    /** Resolves once no file is being uploaded any more. */
    arrived: () =>
      new Promise<void>(resolve => {
        if (!upload.busy) return resolve()
        watch(
          () => upload.busy,
          () => resolve(),
          { once: true },
        )
      }),
    /** Waits until all files are uploaded, and returns whether that has worked. If not, a toast says so. */
    async ready() {
      await upload.arrived()
      if (upload.fault) toast(upload.fault)
      return !upload.fault
    },
    retry: (file: PickedFile) => send(file),
    remove(file: PickedFile) {
      files.splice(files.indexOf(file), 1)
      file.sending.abort()
    },
  })
  return upload
}
export type Uploads = ReturnType<typeof useUpload>

const entry = (kind: FileKind, path: string): PickedFile => ({
  id: ++lastId,
  kind,
  path,
  address: '',
  percent: 0,
  failed: false,
  arrival: 0,
  sending: new AbortController(),
})
