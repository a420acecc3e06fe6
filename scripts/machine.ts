import { execFileSync, spawnSync } from 'node:child_process'
import { tmpdir } from 'node:os'

export const outputOf = (command: string, ...words: string[]) =>
  spawnSync(command, words, { encoding: 'utf8' }).stdout ?? ''
export const isRoot = process.getuid?.() === 0

/** Installs packages if the user is root and the system has apt-get. Otherwise the user must do it. */
export function install(packages: string[]) {
  if (!packages.length || !isRoot || !outputOf('which', 'apt-get')) return
  console.log(`Getting ${packages.join(' and ')} …`)
  // The lock lets only one process install at a time.
  const apt = (...words: string[]) =>
    execFileSync('flock', [tmpdir(), 'apt-get', '-qq', ...words], { stdio: ['ignore', 'ignore', 'inherit'] })
  apt('update')
  apt('install', '--yes', '--no-install-recommends', ...packages)
}

export const chineseFont = () =>
  process.platform !== 'linux' || outputOf('fc-list', ':lang=zh') !== '' ? [] : ['fonts-noto-cjk']
