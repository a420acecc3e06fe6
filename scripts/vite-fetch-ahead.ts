import type { Plugin } from 'vite'

/**
 * Whoever follows a link waits for the page behind it. What every such page needs comes beside the start file then,
 * not after it: on a weak network that is two seconds. Nobody else fetches it before the first page.
 */
export const fetchAhead = (...names: string[]): Plugin => ({
  name: 'fetch-ahead',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {} }) {
      const links = Object.values(bundle).flatMap(file => {
        if (file.type !== 'chunk' || !names.includes(file.name)) return []
        const styles = [...(file.viteMetadata?.importedCss ?? [])].map(name => ({
          rel: 'preload',
          as: 'style',
          href: `/${name}`,
        }))
        return [{ rel: 'modulepreload', href: `/${file.fileName}` }, ...styles]
      })
      if (!links.length) return []
      const children = `if (location.hash.length > 2) for (const link of ${JSON.stringify(links)}) document.head.append(Object.assign(document.createElement('link'), link))`
      return [{ tag: 'script', children, injectTo: 'head' }]
    },
  },
})
