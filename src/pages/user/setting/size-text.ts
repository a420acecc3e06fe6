const UNITS = ['B', 'KB', 'MB', 'GB']

/** A file size as text: "0 B", "1023 B", "1.50 KB". */
export function sizeText(bytes: number) {
  const step = Math.min(UNITS.length - 1, Math.floor(Math.log2(Math.max(1, bytes)) / 10))
  return `${step ? (bytes / 1024 ** step).toFixed(2) : Math.floor(bytes)} ${UNITS[step]}`
}
