/**
 * Removes the place where a photo or video was taken. Cameras write it into the file, so a photo taken at home would
 * reveal the address.
 */
export async function withoutLocation(file: Blob): Promise<Blob> {
  if (file.type.startsWith('video/')) return videoWithoutLocation(file)
  const bytes = new Uint8Array(await file.arrayBuffer())
  if (textOf(bytes.subarray(1, 4)) === 'PNG') return new Blob(picturePartsOf(bytes), { type: file.type })
  return blankPlaces(bytes) ? new Blob([bytes], { type: file.type }) : file
}

/** Converts bytes to text, with one character for each byte. */
const textOf = (bytes: Uint8Array) => new TextDecoder('latin1').decode(bytes)

/**
 * Places that are written as text: in the XMP description of a picture, or by themselves, as in
 * "+31.2304+121.4737+012.5/".
 */
const PLACE_TEXT = /<x:xmpmeta.*?<\/x:xmpmeta>|[+-]\d{2}\.\d+[+-]\d{3}\.\d+([+-]\d+(\.\d+)?)?\//gs

/**
 * Overwrites the places in some bytes, and returns whether there were any. The length stays the same, as all other data
 * are found by their position. The photo's orientation also stays.
 */
function blankPlaces(bytes: Uint8Array) {
  const text = textOf(bytes)
  const written = [...text.matchAll(PLACE_TEXT)]
  for (const { index, 0: words } of written) bytes.fill(32, index, index + words.length)
  const tables = [...text.matchAll(/II\*\0|MM\0\*/g)].filter(({ index }) => blankPlaceTable(bytes.subarray(index)))
  return written.length + tables.length > 0
}

const PLACE_TAG = 0x8825
/** By EXIF data type: the number of bytes of a value. */
const BYTES_PER_VALUE = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/**
 * Overwrites the place in a photo's EXIF data. They are a table, in which one row leads to a second table with the
 * place. Returns whether there was a place.
 */
function blankPlaceTable(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const isLittle = bytes[0] === 0x49
  const long = (at: number) => view.getUint32(at, isLittle)
  const short = (at: number) => view.getUint16(at, isLittle)
  const linesOf = (table: number) => Array.from({ length: short(table) }, (_, line) => table + 2 + line * 12)
  try {
    const place = linesOf(long(4)).find(line => short(line) === PLACE_TAG)
    if (!place) return false
    const table = long(place + 8)
    for (const line of linesOf(table)) {
      const size = (BYTES_PER_VALUE[short(line + 2)] ?? 0) * long(line + 4)
      if (size > 4) bytes.fill(0, long(line + 8), long(line + 8) + size)
      bytes.fill(0, line, line + 12)
    }
    bytes.fill(0, table, table + 2)
    return true
  } catch {
    // These bytes only looked like EXIF data.
    return false
  }
}

/**
 * Returns the parts of a PNG without those that may hold a place. They can't just be overwritten, as each part has a
 * checksum.
 */
function picturePartsOf(bytes: Uint8Array<ArrayBuffer>) {
  const view = new DataView(bytes.buffer)
  const parts = [bytes.subarray(0, 8)]
  for (let at = 8; at + 12 <= bytes.length;) {
    const end = at + 12 + view.getUint32(at)
    if (!/eXIf|[itz][TE]Xt/.test(textOf(bytes.subarray(at + 4, at + 8)))) parts.push(bytes.subarray(at, end))
    at = end
  }
  return parts
}

/** Removes the place from a video. As the file is large, only the parts (boxes) are read that may hold it. */
async function videoWithoutLocation(video: Blob) {
  const parts: BlobPart[] = []
  for (let at = 0; at < video.size;) {
    const head = new DataView(await video.slice(at, at + 16).arrayBuffer())
    if (head.byteLength < 8) return video
    const told = head.getUint32(0)
    const size = told === 1 && head.byteLength === 16 ? Number(head.getBigUint64(8)) : told || video.size - at
    // Every box has at least 8 bytes. So this video has a different format, and is returned unchanged.
    if (size < 8) return video
    const box = video.slice(at, at + size)
    const name = textOf(new Uint8Array(head.buffer, 4, 4))
    parts.push(/moov|meta|udta|uuid/.test(name) ? await boxWithoutPlace(box) : box)
    at += size
  }
  return new Blob(parts, { type: video.type })
}

async function boxWithoutPlace(box: Blob) {
  const bytes = new Uint8Array(await box.arrayBuffer())
  blankPlaces(bytes)
  // Some phones write the place as numbers, in a box named `loci`.
  for (const { index } of textOf(bytes).matchAll(/loci/g))
    bytes.fill(0, index + 4, index - 4 + new DataView(bytes.buffer).getUint32(index - 4))
  return bytes
}
