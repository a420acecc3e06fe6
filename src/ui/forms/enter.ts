/**
 * For a field in which Enter means "done". It also ends a word that is put together, as in pinyin, and then does nothing
 * else: Safari tells that by the key's number alone.
 */
export function onEnter(event: KeyboardEvent, act: () => unknown) {
  if (event.isComposing || event.keyCode === 229) return
  event.preventDefault()
  act()
}
