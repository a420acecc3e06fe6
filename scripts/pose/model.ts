import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { crc32 } from 'node:zlib'
import { Builder, ByteBuffer, type Offset } from 'flatbuffers'

/**
 * The models lack metadata that the library needs: how to scale a picture. This adds it, and packs both models into the
 * one file that the library loads.
 */
export const poseModel = () =>
  pack({
    'pose_detector.tflite': withScale(read('pose_solution_packed_assets.data'), { mean: 127.5, deviation: 127.5 }),
    'pose_landmarks_detector.tflite': withScale(read('pose_landmark_lite.tflite'), { mean: 0, deviation: 255 }),
  })

const read = (name: string) => readFileSync(createRequire(import.meta.url).resolve(`@mediapipe/pose/${name}`))

interface Scale {
  mean: number
  deviation: number
}

// The numbers of the fields in a model file.
const MODEL_FIELDS = {
  version: 0,
  operators: 1,
  graphs: 2,
  description: 3,
  buffers: 4,
  metadataBuffer: 5,
  notes: 6,
  size: 8,
}

/** Writes a new header with the metadata before a model. The old model itself stays as it is. */
function withScale(model: Buffer, scale: Scale) {
  const old = new ByteBuffer(model)
  const root = old.readInt32(0)
  const field = (slot: number) => {
    const at = old.__offset(root, 4 + 2 * slot)
    return at && root + at
  }
  const elements = (slot: number) => {
    const at = field(slot)
    const start = old.__vector(at)
    return Array.from({ length: old.__vector_len(at) }, (_, index) => old.__indirect(start + 4 * index))
  }

  const file = new Builder(model.length + 4096)
  file.prep(16, model.length)
  file.createByteVector(model)
  const end = file.offset()
  /** Converts a position in the old model to an offset in the new file, which is counted from its end. */
  const kept = (position: number) => end - 4 - position

  const note = describe(scale)
  file.prep(16, note.length)
  const noteBuffer = table(file, 1, { 0: file.createByteVector(note) })
  const buffers = [...elements(MODEL_FIELDS.buffers).map(kept), noteBuffer]
  const name = file.createString('TFLITE_METADATA')
  file.startObject(2)
  file.addFieldOffset(0, name, 0)
  file.addFieldInt32(1, buffers.length - 1, 0)
  const notes = [...elements(MODEL_FIELDS.notes).map(kept), file.endObject()]

  const parts: Record<number, Offset> = {
    [MODEL_FIELDS.buffers]: offsets(file, buffers),
    [MODEL_FIELDS.notes]: offsets(file, notes),
  }
  for (const slot of [MODEL_FIELDS.operators, MODEL_FIELDS.graphs, MODEL_FIELDS.description])
    parts[slot] = kept(old.__indirect(field(slot)))
  file.startObject(MODEL_FIELDS.size)
  file.addFieldInt32(MODEL_FIELDS.version, old.readInt32(field(MODEL_FIELDS.version)), 0)
  for (const [slot, part] of Object.entries(parts)) file.addFieldOffset(Number(slot), part, 0)
  file.finish(file.endObject(), 'TFL3')
  return file.asUint8Array()
}

/** Writes the metadata: one graph with one input, a picture that is scaled by `mean` and `deviation`. */
function describe({ mean, deviation }: Scale) {
  const note = new Builder(256)
  const numbers = (value: number) => {
    note.startVector(4, 1, 4)
    note.addFloat32(value)
    return note.endVector()
  }
  const scaling = table(note, 2, { 0: numbers(mean), 1: numbers(deviation) })
  const step = table(note, 2, { 1: scaling }, { 0: 1 })
  const input = table(note, 7, { 4: offsets(note, [step]) })
  const graph = table(note, 6, { 2: offsets(note, [input]) })
  note.finish(table(note, 8, { 3: offsets(note, [graph]) }), 'M001')
  return note.asUint8Array()
}

function table(file: Builder, size: number, parts: Record<number, Offset>, kinds: Record<number, number> = {}) {
  file.startObject(size)
  for (const [slot, part] of Object.entries(parts)) file.addFieldOffset(Number(slot), part, 0)
  for (const [slot, kind] of Object.entries(kinds)) file.addFieldInt8(Number(slot), kind, 0)
  return file.endObject()
}

function offsets(file: Builder, parts: Offset[]) {
  file.startVector(4, parts.length, 4)
  for (const part of parts.toReversed()) file.addOffset(part)
  return file.endVector()
}

/**
 * Makes a zip file without compression, as the library reads the models directly from the file. Each model begins at a
 * multiple of 64 bytes.
 */
function pack(files: Record<string, Uint8Array>) {
  const parts: Uint8Array[] = []
  const list: Buffer[] = []
  let position = 0
  for (const [name, data] of Object.entries(files)) {
    const gap = 64 - ((position + 30 + name.length) % 64)
    // The header of a file in the zip: version, flags, method, time, date, checksum, packed and plain size, length of
    // the name.
    const entry = Buffer.alloc(24)
    entry.writeUInt16LE(10, 0)
    entry.writeUInt16LE(0x21, 8)
    entry.writeUInt32LE(crc32(data), 10)
    entry.writeUInt32LE(data.length, 14)
    entry.writeUInt32LE(data.length, 18)
    entry.writeUInt16LE(name.length, 22)

    const head = Buffer.alloc(30 + name.length + gap)
    head.writeUInt32LE(0x04034b50, 0)
    entry.copy(head, 4)
    head.writeUInt16LE(gap, 28)
    head.write(name, 30)

    const row = Buffer.alloc(46 + name.length)
    row.writeUInt32LE(0x02014b50, 0)
    row.writeUInt16LE(10, 4)
    entry.copy(row, 6)
    row.writeUInt32LE(position, 42)
    row.write(name, 46)

    parts.push(head, data)
    list.push(row)
    position += head.length + data.length
  }
  const rows = Buffer.concat(list)
  const end = Buffer.alloc(22)
  end.writeUInt32LE(0x06054b50, 0)
  end.writeUInt16LE(list.length, 8)
  end.writeUInt16LE(list.length, 10)
  end.writeUInt32LE(rows.length, 12)
  end.writeUInt32LE(position, 16)
  return Buffer.concat([...parts, rows, end])
}
