import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { install, isRoot, outputOf } from '../scripts/machine'
import { startServer } from './server'

const APP_HOST = 'sport.example'
export const MAIN_SERVER = 'https://city.example'

const MIME_TYPES = `text/html html; text/css css; application/javascript js; application/wasm wasm; image/svg+xml svg;
  image/png png; audio/mpeg mp3; font/woff2 woff2;`

/**
 * Serves the built app as in production: from a web server with our `nginx.conf`, and with the mock server on another
 * origin.
 */
export async function startRelease() {
  const nginx = findNginx()
  const server = await startServer()
  const folder = mkdtempSync(join(tmpdir(), 'release-'))
  const port = 20_000 + (process.pid % 12_000)
  createCertificate(folder)

  const site = readFileSync('nginx.conf', 'utf8')
    .replace(/^server \{\s+listen 80;.*?^\}/ms, '')
    .replace('listen 443', `listen 127.0.0.1:${port}`)
    .replaceAll('/etc/ssl', folder)
    .replace('root /var/www/sport', `root ${resolve(process.env.DIST!)}`)
  const main = `server {
    listen 127.0.0.1:${port} ssl;
    server_name ${new URL(MAIN_SERVER).host};
    ssl_certificate ${folder}/sport.crt;
    ssl_certificate_key ${folder}/sport.key;
    client_max_body_size 0;
    location / { proxy_pass ${server.address}; }
    location = / {
      proxy_pass ${server.address}/socket;
      proxy_http_version 1.1;
      proxy_set_header upgrade $http_upgrade;
      proxy_set_header connection upgrade;
    }
  }`
  const paths = ['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'].map(name => `${name}_temp_path ${folder}/${name};`)
  writeFileSync(
    join(folder, 'nginx.conf'),
    `${isRoot ? 'user root;' : ''} daemon off; pid ${folder}/pid; error_log stderr crit; events {}
    http { types { ${MIME_TYPES} } access_log off; ${paths.join(' ')}\n${site}\n${main} }`,
  )
  const web = spawn(nginx, ['-p', folder, '-c', join(folder, 'nginx.conf')], { stdio: 'inherit' })
  process.on('exit', () => web.kill())
  return {
    address: `https://${APP_HOST}`,
    servers: server.address,
    flags: [`--host-resolver-rules=MAP *.example 127.0.0.1:${port}`, '--ignore-certificate-errors'],
    async stop() {
      web.kill()
      await Promise.all([once(web, 'exit'), server.stop()])
      rmSync(folder, { recursive: true })
    },
  }
}

function findNginx() {
  const find = () => outputOf('which', 'nginx').trim() || outputOf('which', '/usr/sbin/nginx').trim()
  const missing = [...(find() ? [] : ['nginx-light']), ...(outputOf('which', 'openssl') ? [] : ['openssl'])]
  install(missing)
  if (!find()) throw new Error(`No web server: "sudo apt-get install ${missing.join(' ')}"`)
  return find()
}

const createCertificate = (folder: string) =>
  execFileSync(
    'openssl',
    [
      ...['req', '-x509', '-nodes', '-days', '2', '-subj', `/CN=${APP_HOST}`],
      ...['-newkey', 'rsa:2048', '-keyout', join(folder, 'sport.key'), '-out', join(folder, 'sport.crt')],
    ],
    { stdio: 'ignore' },
  )
