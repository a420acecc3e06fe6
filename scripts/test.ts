import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Runs all checks that code must pass before it is shared. There are never more at once than the machine has
 * processors. The tests in tests/ run alone at the end: if a browser has to wait, they fail without a fault of the app.
 */
const processors = availableParallelism()
/** The tests in tests/ take minutes, so a message after this many files tells how far they are. */
const FILES_PER_MESSAGE = 10
const folder = mkdtempSync(join(tmpdir(), 'quenlo-test-'))
const dist = join(folder, 'dist')
let passed = 0
let failed = 0
const unsteadyTests: string[] = []

const { scripts } = JSON.parse(readFileSync('package.json', 'utf8')) as { scripts: Record<string, string> }
/** Returns the arguments with which Node runs a command of package.json. */
const command = (name: 'build' | 'typecheck' | 'lint') => scripts[name].split(' ').slice(1)

let isBuilt = false
await inTurns(Math.min(processors, 4), [
  async () => (isBuilt = await check('build', ...command('build'), '--mode', 'trial', '--outDir', dist)),
  () => check('types', ...command('typecheck')),
  () => check('lint', ...command('lint')),
  () => runTests('modules', Math.ceil(processors / 2)),
  () => check('format', 'node_modules/prettier/bin/prettier.cjs', '--check', '--log-level=warn', '.'),
])
// Only three workers for four processors, as each starts a browser and a server of its own.
if (isBuilt) await runTests('e2e', Math.max(2, Math.floor(processors * 0.75)))

rmSync(folder, { recursive: true })
if (unsteadyTests.length) console.log(`\nUnsteady, passed only when tried again:\n${unsteadyTests.join('\n')}\n`)
console.log(`${passed} passed, ${failed} failed`)
process.exitCode = failed ? 1 : 0

async function inTurns(lanes: number, jobs: (() => Promise<unknown>)[]) {
  const work = async () => {
    for (let job = jobs.shift(); job; job = jobs.shift()) await job()
  }
  await Promise.all(Array.from({ length: lanes }, work))
}

async function check(name: string, ...args: string[]) {
  const good = await runScript(name, args)
  if (good) passed++
  else failed++
  return good
}

async function runTests(name: 'modules' | 'e2e', workers: number) {
  const file = join(folder, `${name}.json`)
  const reports = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`]
  const good = await runScript(name, [
    'node_modules/vitest/vitest.mjs',
    'run',
    `--project=${name}*`,
    `--maxWorkers=${workers}`,
    ...reports,
  ])
  const counts = readCounts(file)
  passed += counts.passed
  // An error outside of the tests counts as one failure.
  failed += counts.failed || (good ? 0 : 1)
  unsteadyTests.push(...counts.unsteady)
}

interface Report {
  numPassedTests: number
  numFailedTests: number
  testResults: { assertionResults: { status: string; title: string; failureMessages: string[] }[] }[]
}

function readCounts(file: string) {
  try {
    const report = JSON.parse(readFileSync(file, 'utf8')) as Report
    const unsteady = report.testResults
      .flatMap(({ assertionResults }) => assertionResults)
      .filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length)
      .map(({ title, failureMessages: [why] }) => `- ${title}: ${why.split('\n')[0]}`)
    return { passed: report.numPassedTests, failed: report.numFailedTests, unsteady }
  } catch {
    return { passed: 0, failed: 0, unsteady: [] }
  }
}

/**
 * Runs a script with Node. Packages' scripts are named by their paths, as their commands are batch files on Windows.
 * Prints the output only if the script fails.
 */
function runScript(name: string, args: string[]) {
  const started = Date.now()
  const said: Buffer[] = []
  const child = spawn(process.execPath, args, {
    env: { ...process.env, DIST: dist },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  let files = 0
  child.stdout.on('data', part => {
    said.push(part)
    const ended = String(part).match(/tests\/[\w-]+\.test\.ts\S* .*\btests?\b/g)?.length ?? 0
    for (let file = 0; file < ended; file++)
      if (++files % FILES_PER_MESSAGE === 0) console.log(`  ${name}: ${files} files`)
  })
  child.stderr.on('data', part => said.push(part))
  return new Promise<boolean>(done =>
    child.on('close', code => {
      if (code !== 0) console.log(`\n${Buffer.concat(said)}`)
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${Math.round((Date.now() - started) / 1000)} s)`)
      done(code === 0)
    }),
  )
}
