/** Something to draw on out of sight. Older phones have only the kind that pages show. */
export function createCanvas(width: number, height: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  return {
    width: canvas.width,
    height: canvas.height,
    pen: canvas.getContext('2d')!,
    toFile: (type: 'image/jpeg' | 'image/png', quality?: number) =>
      new Promise<Blob>((resolve, reject) =>
        canvas.toBlob(file => (file ? resolve(file) : reject(new Error('No room to draw'))), type, quality),
      ),
  }
}
export type Pen = CanvasRenderingContext2D
