import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Everything that must hold before code is shared. What does not depend on each other runs side by side. */
const folder = mkdtempSync(join(tmpdir(), 'quenlo-test-'))
const dist = join(folder, 'dist')
let passed = 0
let failed = 0

await Promise.all([
  check('types', 'vue-tsc', '--noEmit'),
  check('lint', 'eslint', '--max-warnings=0', '.'),
  check('format', 'prettier', '--check', '--log-level=warn', '.'),
  tests('modules'),
  check('build', 'vite', 'build', '--outDir', dist).then(built => (built ? tests('roads') : undefined)),
])

rmSync(folder, { recursive: true })
console.log(`${passed} passed, ${failed} failed`)
process.exitCode = failed ? 1 : 0

async function check(name: string, ...command: string[]) {
  const good = await run(name, command)
  if (good) passed++
  else failed++
  return good
}

async function tests(project: 'modules' | 'roads') {
  const file = join(folder, `${project}.json`)
  const reports = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`]
  const good = await run(project, ['vitest', 'run', `--project=${project}`, ...reports])
  const counts = readCounts(file)
  passed += counts.passed
  // What fails outside a test fails the run too.
  failed += counts.failed || (good ? 0 : 1)
}

function readCounts(file: string) {
  try {
    const report = JSON.parse(readFileSync(file, 'utf8')) as { numPassedTests: number; numFailedTests: number }
    return { passed: report.numPassedTests, failed: report.numFailedTests }
  } catch {
    return { passed: 0, failed: 0 }
  }
}

/** Says what the command said only when it failed. */
function run(name: string, [command, ...words]: string[]) {
  const started = Date.now()
  const said: Buffer[] = []
  const child = spawn(join('node_modules', '.bin', command), words, {
    env: { ...process.env, DIST: dist },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  child.stdout.on('data', part => said.push(part))
  child.stderr.on('data', part => said.push(part))
  return new Promise<boolean>(done =>
    child.on('close', code => {
      if (code !== 0) console.log(`\n${Buffer.concat(said)}`)
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${Math.round((Date.now() - started) / 1000)} s)`)
      done(code === 0)
    }),
  )
}
