/** A picture of the text as a QR code, for a page or a poster. */
export async function qrCode(text: string) {
  const { renderSVG } = await import('uqr')
  return `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 2 }))}`
}
