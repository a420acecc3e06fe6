import { expect, test } from 'vitest'
import { withoutLocation } from './strip-location'

const latin = (text: string) => Uint8Array.from(text, sign => sign.charCodeAt(0))
const read = async (file: Blob) => new TextDecoder('latin1').decode(await file.arrayBuffer())
const long = (value: number) => String.fromCharCode(value >>> 24, (value >> 16) & 255, (value >> 8) & 255, value & 255)
const short = (value: number) => long(value).slice(2)
const line = (tag: number, type: number, count: number, value: string) => short(tag) + short(type) + long(count) + value

/** Data of a camera: the photo lies on its side (orientation 6), and the latitude is 31° 13' 49". */
const LATITUDE = long(31) + long(1) + long(13) + long(1) + long(49) + long(1)
const SIDEWAYS = line(0x112, 3, 1, short(6) + short(0))
const facts =
  'MM\0*' +
  long(8) +
  short(2) +
  SIDEWAYS +
  line(0x8825, 4, 1, long(38)) +
  long(0) +
  short(1) +
  line(2, 5, 3, long(56)) +
  long(0) +
  LATITUDE
const XMP = '<x:xmpmeta exif:GPSLatitude="31,13.8N"></x:xmpmeta>'
const part = (name: string, data: string) => long(data.length) + name + data + 'seal'
const box = (name: string, data: string) => long(data.length + 8) + name + data

test.each([
  ['image/jpeg', `\xff\xd8\xff\xe1${short(facts.length + 8)}Exif\0\0${facts}${XMP}\xff\xda picture`],
  ['image/webp', `RIFF${long(9)}WEBPVP8 picture EXIF${facts}XMP ${XMP}`],
  ['image/heic', `${box('ftyp', 'heic')}${box('mdat', `picture ${facts}${XMP}`)}`],
])('removes the location from a photo of type %s, but not its orientation', async (type, text) => {
  const clean = await withoutLocation(new Blob([latin(text)], { type }))
  const left = await read(clean)
  expect([left.length, clean.type]).toEqual([text.length, type])
  expect(left).not.toContain(LATITUDE)
  expect(left).not.toContain('31,13')
  expect(left).toContain(SIDEWAYS)
  expect(left).toContain('picture')
})

test('removes the metadata from a PNG, and changes nothing else', async () => {
  const start = `\x89PNG\r\n\x1a\n${part('IHDR', 'size')}`
  const png = start + part('eXIf', facts) + part('iTXt', XMP) + part('IDAT', 'picture') + part('IEND', '')
  const clean = await withoutLocation(new Blob([latin(png)], { type: 'image/png' }))
  expect(await read(clean)).toBe(start + part('IDAT', 'picture') + part('IEND', ''))
})

test('removes the location from a QuickTime video', async () => {
  const place = '+31.2304+121.4737+012.500/'
  const notes = box('udta', box('\xa9xyz', place) + box('loci', '\0\0\0\0home\0\0\x79\x79\x79\x79'))
  const video = box('ftyp', 'qt  ') + box('moov', box('mvhd', 'length') + notes) + box('mdat', 'pictures')
  const left = await read(await withoutLocation(new Blob([latin(video)], { type: 'video/quicktime' })))
  expect(left).toBe(video.replace(place, ' '.repeat(place.length)).replace(/home..yyyy/s, '\0'.repeat(10)))
  // A video in another format, as some browsers record it, stays unchanged.
  const other = new Blob(['\x1aE\xdf\xa3 recorded'], { type: 'video/webm' })
  expect(await read(await withoutLocation(other))).toBe(await read(other))
})
