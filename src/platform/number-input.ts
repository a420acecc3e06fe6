/**
 * Corrects numbers while users type them. Some keyboards type the decimal point as a comma or as "。", and digits as
 * wide characters. Number fields drop such characters, so 20,5 yuan would become 205. In pasted text, commas separate
 * thousands.
 */
export function normalizeNumberInput() {
  const read = ({ target, inputType }: InputEvent) => {
    if (!(target instanceof HTMLInputElement) || !['decimal', 'numeric'].includes(target.inputMode)) return
    const plain = target.value.normalize('NFKC')
    const figures = inputType === 'insertFromPaste' ? plain : plain.replace(/[,。]/g, '.')
    if (figures === target.value) return
    const at = target.selectionStart
    target.value = figures
    target.setSelectionRange(at, at)
  }
  // In the capture phase, so that the number is corrected before the field reads it.
  addEventListener('input', event => read(event as InputEvent), true)
}
