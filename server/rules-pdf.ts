import { Hono } from 'hono'
import { dayText } from './data/dates'
import { events } from './data/events/events'

/** The rules of each event, as PDF files. */
export const rulesPdfs = new Hono().get('/:name', c => {
  const event = events.find(({ id }) => c.req.param('name') === `rules-${id}.pdf`)
  if (!event) return c.notFound()
  const { title, start, place, groups, introduction } = event
  const places = groups.map(({ title, places }) => `${title}：${places}人`)
  const lines = [introduction, `时间：${dayText(start)}`, `地点：${place}`, ...places]
  return c.body(makePdf(`${title}竞赛规程`, lines), 200, { 'content-type': 'application/pdf' })
})

/** Makes a PDF page of plain lines. It contains no font, as PDF readers have one for Chinese. */
function makePdf(title: string, lines: string[]) {
  const text = (words: string) => `<${Buffer.from(words, 'utf16le').swap16().toString('hex')}> Tj`
  const drawn = `BT /F 20 Tf 56 760 Td ${text(title)} /F 12 Tf 24 TL 0 -16 Td ${lines.map(line => `T* ${text(line)}`).join(' ')} ET`
  const parts = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    `<</Length ${drawn.length}>>\nstream\n${drawn}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/FontDescriptor 7 0 R' +
      '/W[1 95 500]/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]' +
      '/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ]
  let file = '%PDF-1.4\n'
  const places = parts.map((part, at) => {
    const place = file.length
    file += `${at + 1} 0 obj\n${part}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const table = file.length
  return `${file}xref\n0 ${parts.length + 1}\n0000000000 65535 f \n${places.join('')}trailer\n<</Size ${parts.length + 1}/Root 1 0 R>>\nstartxref\n${table}\n%%EOF\n`
}
