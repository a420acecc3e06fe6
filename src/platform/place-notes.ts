/** Cameras write into their files where they were taken: whoever gets such a photo of a home knows the address. */
export async function withoutPlace(file: Blob): Promise<Blob> {
  if (file.type.startsWith('video/')) return filmWithoutPlace(file)
  const bytes = new Uint8Array(await file.arrayBuffer())
  if (textOf(bytes.subarray(1, 4)) === 'PNG') return new Blob(picturePartsOf(bytes), { type: file.type })
  return blank(bytes) ? new Blob([bytes], { type: file.type }) : file
}

/** A sign for each byte. */
const textOf = (bytes: Uint8Array) => new TextDecoder('latin1').decode(bytes)

/** What is written as text: a description of the picture, and a place such as "+31.2304+121.4737+012.5/". */
const WRITTEN = /<x:xmpmeta.*?<\/x:xmpmeta>|[+-]\d{2}\.\d+[+-]\d{3}\.\d+([+-]\d+(\.\d+)?)?\//gs

/** Nothing moves: all that lies behind is found by its place, and the photo stays upright. Answers whether there was any. */
function blank(bytes: Uint8Array) {
  const text = textOf(bytes)
  const written = [...text.matchAll(WRITTEN)]
  for (const { index, 0: words } of written) bytes.fill(32, index, index + words.length)
  const tables = [...text.matchAll(/II\*\0|MM\0\*/g)].filter(({ index }) => blankTable(bytes.subarray(index)))
  return written.length + tables.length > 0
}

const PLACE = 0x8825
/** Bytes of a value, by its type. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/** A camera's table of facts, one of which leads to a table of its own for the place. */
function blankTable(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const isLittle = bytes[0] === 0x49
  const long = (at: number) => view.getUint32(at, isLittle)
  const short = (at: number) => view.getUint16(at, isLittle)
  const linesOf = (table: number) => Array.from({ length: short(table) }, (_, line) => table + 2 + line * 12)
  try {
    const place = linesOf(long(4)).find(line => short(line) === PLACE)
    if (!place) return false
    const table = long(place + 8)
    for (const line of linesOf(table)) {
      const size = (SIZES[short(line + 2)] ?? 0) * long(line + 4)
      if (size > 4) bytes.fill(0, long(line + 8), long(line + 8) + size)
      bytes.fill(0, line, line + 12)
    }
    bytes.fill(0, table, table + 2)
    return true
  } catch {
    // It only looked like one.
    return false
  }
}

/** Each part of a PNG is sealed, so those with notes are left out. */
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

/** A film is large, and its notes lie in one of its boxes. */
async function filmWithoutPlace(film: Blob) {
  const parts: BlobPart[] = []
  for (let at = 0; at < film.size;) {
    const head = new DataView(await film.slice(at, at + 16).arrayBuffer())
    if (head.byteLength < 8) return film
    const told = head.getUint32(0)
    const size = told === 1 && head.byteLength === 16 ? Number(head.getBigUint64(8)) : told || film.size - at
    // No film of this kind.
    if (size < 8) return film
    const box = film.slice(at, at + size)
    const name = textOf(new Uint8Array(head.buffer, 4, 4))
    parts.push(/moov|meta|udta|uuid/.test(name) ? await boxWithoutPlace(box) : box)
    at += size
  }
  return new Blob(parts, { type: film.type })
}

async function boxWithoutPlace(box: Blob) {
  const bytes = new Uint8Array(await box.arrayBuffer())
  blank(bytes)
  // Some phones write it in figures.
  for (const { index } of textOf(bytes).matchAll(/loci/g))
    bytes.fill(0, index + 4, index - 4 + new DataView(bytes.buffer).getUint32(index - 4))
  return bytes
}
