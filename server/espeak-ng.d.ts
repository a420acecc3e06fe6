declare module 'espeak-ng' {
  /** Runs the speech program once. Its files are in a file system of their own, which is returned as `FS`. */
  export default function espeak(options: {
    arguments: string[]
  }): Promise<{ FS: { readFile(path: string): Uint8Array<ArrayBuffer> } }>
}
