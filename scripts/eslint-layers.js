import { dirname, relative, resolve } from 'node:path'

/** What each folder may import besides itself: imports go down only. */
const below = {
  'src/platform': [],
  'src/core': ['src/platform'],
  'src/ui': ['src/core', 'src/platform'],
  'src/pages': ['src/ui', 'src/core', 'src/platform'],
  drawing: [],
  server: ['drawing'],
}

const folderOf = file => Object.keys(below).find(folder => file.startsWith(`${folder}/`))
// Windows has backslashes in paths.
const pathIn = (folder, file) => relative(folder, file).replaceAll('\\', '/')
const isPage = file => /^src\/pages\/(?!.*\/parts\/).*\.vue$/.test(file)

function fault(from, to, onlyTypes) {
  const [here, there] = [folderOf(from), folderOf(to)]
  if (!here || from.endsWith('.test.ts')) return undefined
  if (isPage(to)) return 'A page is opened, never imported; what two pages share stands in parts/ or in a .ts file.'
  if (!there || here === there || below[here].includes(there)) return undefined
  // The app and the servers may only import types from each other: those of the WebSocket frames that they exchange.
  if (onlyTypes && [here, there].includes('server')) return undefined
  return `${here}/ stands below ${there}/ and must not import it.`
}

/** Checks every import, relative ones and lazy ones too. */
export const layers = {
  create(context) {
    const from = pathIn(context.cwd, context.filename)
    const check = node => {
      const name = node.source?.value
      if (typeof name !== 'string' || !/^(@\/|\.)/.test(name)) return
      const path = name.startsWith('@/') ? resolve('src', name.slice(2)) : resolve(dirname(context.filename), name)
      const message = fault(from, pathIn(context.cwd, path), (node.importKind ?? node.exportKind) === 'type')
      if (message) context.report({ node: node.source, message })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    }
  },
}
