import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import postcss from 'postcss'

/** The classes that a selector needs to match. Of the choices in `:is()` and `:where()`, only the first counts. */
const classesOf = selector =>
  Array.from(
    selector
      .replace(/:not\((\([^()]*\)|[^()])*\)/g, '')
      .replace(/:(is|where)\(([^,()]*)[^()]*\)/g, '$2')
      .matchAll(/\.([a-z][\w-]*)/gi),
    ([, name]) => name,
  )

function rulesOf(css) {
  const rules = []
  postcss.parse(css).walkRules(({ parent, selectors }) => {
    if (!parent.name?.endsWith('keyframes'))
      rules.push(...selectors.map(selector => ({ selector, classes: classesOf(selector) })))
  })
  return rules
}

/**
 * Returns the imports of a file, the classes in its template, and its style sheets. A style sheet is a list of rules
 * or, if it is a file of its own, a path.
 */
function read(path, text) {
  const pathOf = name => (name.startsWith('@/') ? join('src', name.slice(2)) : join(dirname(path), name))
  const code = text.replace(/^<style[\s\S]*/m, '')
  const imports = Array.from(code.matchAll(/(?:from|import)[\s(]*'([@.]\.?\/[^']+)'/g), ([, name]) => pathOf(name))
  const styles = Array.from(text.matchAll(/^<style([^>]*?)(?:\/>|>([\s\S]*?)<\/style>)/gm))
    .filter(([, kind]) => !/\bscoped\b/.test(kind))
    .map(([, kind, css]) => (/src="/.test(kind) ? pathOf(kind.match(/src="(.+?)"/)[1]) : rulesOf(css)))
  const given = code.matchAll(/\s(:?)class="([^"]*)"/g)
  // Skips texts that are only compared, as in `kind === 'wide'`: they aren't classes.
  const names = ([, bound, value]) =>
    bound
      ? value
          .replace(/=== '[^']*'/g, '')
          .match(/(?<=')[^']+(?=')|(?<=[{,]\s*)[\w-]+(?=\s*[:,}])/g)
          ?.join(' ')
      : value
  return {
    imports,
    sheets: [...styles, ...imports.filter(name => name.endsWith('.css'))],
    classes: new Set(Array.from(given, names).join(' ').split(/\s+/)),
  }
}

/** The name by which other files import a module. */
const nameOf = path => path.replace(/([\\/]index)?\.ts$/, '')

let sources
const readSources = () =>
  new Map(
    readdirSync('src', { recursive: true })
      .filter(path => /\.(vue|ts|css)$/.test(path))
      .map(path => join('src', path))
      .map(path => [path, readFileSync(path, 'utf8')])
      .map(([path, text]) => [nameOf(path), path.endsWith('.css') ? rulesOf(text) : read(path, text)]),
  )

function reaches(files, from, to, seen = new Set()) {
  if (from === to) return true
  if (seen.has(from)) return false
  seen.add(from)
  return !!files.get(from)?.imports?.some(name => reaches(files, name, to, seen))
}

/**
 * Returns the selector of a rule in the file `from` that also matches the template of the file `to`. If one of the
 * files imports the other, returns undefined.
 */
function strayRule(files, from, to) {
  const [{ sheets }, other] = [files.get(from), files.get(to)]
  const rule = sheets
    .filter(sheet => !other.sheets.includes(sheet))
    .flatMap(sheet => (typeof sheet === 'string' ? (files.get(sheet) ?? []) : sheet))
    .find(({ classes }) => classes.every(name => other.classes.has(name)))
  return rule && !reaches(files, from, to) && !reaches(files, to, from) ? rule.selector : undefined
}

/**
 * Reports styles that also match another file. Styles are global and stay loaded, so both files would look like the one
 * that was opened last.
 */
export const styles = {
  create: context => ({
    Program() {
      const path = relative(context.cwd, context.filename)
      const { text } = context.sourceCode
      sources ??= readSources()
      const files = new Map(sources).set(path, path.endsWith('.css') ? rulesOf(text) : read(path, text))
      const pages = [...files.keys()].filter(name => name.endsWith('.vue'))
      const own = pages.filter(name => name === path || files.get(name).sheets.includes(path))
      for (const one of own)
        for (const other of pages)
          for (const [from, to] of [
            [one, other],
            [other, one],
          ]) {
            const selector = from !== to && strayRule(files, from, to)
            if (selector)
              context.report({
                loc: { line: 1, column: 0 },
                message: `"${selector}" of ${from} reaches into ${to}: begin with a class of its own.`,
              })
          }
    },
  }),
}
