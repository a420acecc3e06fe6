/** Creates a canvas that isn't shown. It is an ordinary element, as older phones have no `OffscreenCanvas`. */
export function createCanvas(width: number, height: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d')!
  return {
    width: canvas.width,
    height: canvas.height,
    pen,
    toFile(type: 'image/jpeg' | 'image/png', quality?: number) {
      if (type === 'image/jpeg') layWhite(pen)
      return new Promise<Blob>((resolve, reject) =>
        canvas.toBlob(file => (file ? resolve(file) : reject(new Error('No room to draw'))), type, quality),
      )
    },
  }
}

/** Puts white behind the drawing. JPEG knows no transparency: empty parts would turn black. */
function layWhite(pen: CanvasContext) {
  pen.resetTransform()
  pen.globalCompositeOperation = 'destination-over'
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, pen.canvas.width, pen.canvas.height)
}
export type CanvasContext = CanvasRenderingContext2D
