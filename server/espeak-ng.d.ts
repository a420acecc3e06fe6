declare module 'espeak-ng' {
  /** Runs the program once, with a file system of its own. */
  export default function espeak(options: {
    arguments: string[]
  }): Promise<{ FS: { readFile(path: string): Uint8Array<ArrayBuffer> } }>
}
