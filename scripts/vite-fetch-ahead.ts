import type { Plugin } from 'vite'

/**
 * If the app is opened by a link to a page, preloads the files that every such page needs. They load along with the
 * start file instead of after it, which saves two seconds on a weak network.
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
