/**
 * Fields for numbers drop what is none. But some keyboards write the point as a comma or as the end of a sentence, and
 * figures wide: 20,5 yuan became 205. In what is pasted, commas stand between thousands.
 */
export function readFigures() {
  const read = ({ target, inputType }: InputEvent) => {
    if (!(target instanceof HTMLInputElement) || !['decimal', 'numeric'].includes(target.inputMode)) return
    const plain = target.value.normalize('NFKC')
    const figures = inputType === 'insertFromPaste' ? plain : plain.replace(/[,。]/g, '.')
    if (figures === target.value) return
    const at = target.selectionStart
    target.value = figures
    target.setSelectionRange(at, at)
  }
  // Before the field itself reads it.
  addEventListener('input', event => read(event as InputEvent), true)
}
