import { onHide, onShow, onUnload } from '@/platform/pages'

/** Begins something whenever the calling page or sub-window shows, and ends it when it hides or closes. */
export function whileShown(begin: () => () => void) {
  let end: (() => void) | undefined
  const stop = () => {
    end?.()
    end = undefined
  }
  onShow(() => (end ??= begin()))
  onHide(stop)
  onUnload(stop)
}
