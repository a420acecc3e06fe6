import { execFileSync, spawnSync } from 'node:child_process'
import { tmpdir } from 'node:os'

export const say = (command: string, ...words: string[]) => spawnSync(command, words, { encoding: 'utf8' }).stdout ?? ''
export const isRoot = process.getuid?.() === 0

/** Root on Debian gets what this machine lacks; whoever else must do it themselves. */
export function install(packages: string[]) {
  if (!packages.length || !isRoot || !say('which', 'apt-get')) return
  console.log(`Getting ${packages.join(' and ')} …`)
  // Two who lack something take turns.
  const apt = (...words: string[]) =>
    execFileSync('flock', [tmpdir(), 'apt-get', '-qq', ...words], { stdio: ['ignore', 'ignore', 'inherit'] })
  apt('update')
  apt('install', '--yes', '--no-install-recommends', ...packages)
}

export const chineseFont = () =>
  process.platform !== 'linux' || say('fc-list', ':lang=zh') !== '' ? [] : ['fonts-noto-cjk']
