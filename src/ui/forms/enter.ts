/**
 * Calls `act` when Enter is pressed in a field, but not when the key only ends a composed word, as in pinyin. In
 * Safari, only the key code 229 shows that.
 */
export function onEnter(event: KeyboardEvent, act: () => unknown) {
  if (event.isComposing || event.keyCode === 229) return
  event.preventDefault()
  act()
}
