/** A picture that does not arrive leaves its place empty, and comes when the network is back. */
export function followPictures() {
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

const kept = new Map<string, HTMLImageElement>()

/** Fetches pictures that must show without a network too, and holds on to them. */
export function keepPictures(paths: string[]) {
  for (const path of paths) if (!kept.has(path)) kept.set(path, Object.assign(new Image(), { src: path }))
}
