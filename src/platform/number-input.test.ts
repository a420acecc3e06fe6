import { expect, test } from 'vitest'
import { normalizeNumberInput } from './number-input'

normalizeNumberInput()
const field = document.createElement('input')
document.body.append(field)

test.each([
  ['decimal', '20,5', 'insertText', '20.5'],
  ['decimal', '2０。5', 'insertText', '20.5'],
  ['decimal', '1,234.50', 'insertFromPaste', '1,234.50'],
  ['text', '清波街28号，3栋', 'insertText', '清波街28号，3栋'],
])(
  'in an input with inputmode=%s, the text “%s” from the event %s becomes “%s”',
  (inputMode, value, inputType, read) => {
    Object.assign(field, { inputMode, value })
    field.dispatchEvent(new InputEvent('input', { inputType, bubbles: true }))
    expect(field.value).toBe(read)
  },
)
