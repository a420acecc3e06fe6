/** When the phone is back online, reloads the pictures that have failed. Until then, their place is empty. */
export function reloadFailedPictures() {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-lost', type === 'error')
  }
  document.addEventListener('error', mark, true)
  document.addEventListener('load', mark, true)
  addEventListener('online', () => {
    const lost = document.querySelectorAll<HTMLImageElement>('img[data-lost]')
    for (const picture of lost) picture.setAttribute('src', picture.src)
  })
}

const keptPictures = new Map<string, HTMLImageElement>()

/** Loads pictures that must also be visible offline, and keeps them in memory. */
export function preloadPictures(paths: string[]) {
  for (const path of paths)
    if (!keptPictures.has(path)) keptPictures.set(path, Object.assign(new Image(), { src: path }))
}
