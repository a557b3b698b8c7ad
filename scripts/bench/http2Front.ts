import { spawnSync } from 'node:child_process'
import { createHash, X509Certificate } from 'node:crypto'
import { once } from 'node:events'
import { type IncomingHttpHeaders, request } from 'node:http'
import { createSecureServer } from 'node:http2'
import { type AddressInfo, connect } from 'node:net'

const NEW_CERTIFICATE =
  'req -x509 -newkey rsa:2048 -nodes -keyout - -subj /CN=localhost -addext subjectAltName=DNS:localhost'

/** The headers that both protocols accept. */
const sharedHeaders = (headers: IncomingHttpHeaders) =>
  Object.fromEntries(
    Object.entries(headers).filter(
      ([name]) => !/^(:|connection$|keep-alive$|transfer-encoding$)/.test(name),
    ),
  )

/**
 * Puts HTTP/2 in front of a local port, as a real web server does: over HTTP/1.1 a browser asks for
 * only six files at a time. Browsers demand a certificate for it, so this needs `openssl`.
 */
export async function http2Front(port: number) {
  const { stdout: pem, status } = spawnSync('openssl', NEW_CERTIFICATE.split(' '))
  if (status !== 0) return undefined

  const server = createSecureServer({ key: pem, cert: pem, allowHTTP1: true }, (req, res) => {
    const { method, url: path } = req
    const headers = sharedHeaders(req.headers)
    const passedOn = request({ host: '127.0.0.1', port, method, path, headers }, (answer) => {
      answer.pipe(res.writeHead(answer.statusCode!, sharedHeaders(answer.headers)))
    })
    req.pipe(passedOn).on('error', () => res.destroy())
    // If the browser leaves halfway through a file, its sender would keep this process waiting.
    res.on('close', () => passedOn.destroy())
  })
  // Passes on the live connection.
  server.on('upgrade', (req, socket) => {
    const headers = Object.entries(req.headers).map((header) => header.join(': '))
    const behind = connect(port, '127.0.0.1').on('error', () => socket.destroy())
    behind.write([`GET ${req.url} HTTP/1.1`, ...headers, '\r\n'].join('\r\n'))
    socket.on('error', () => behind.destroy())
    socket.pipe(behind).pipe(socket)
  })
  await once(server.listen(0, '127.0.0.1').unref(), 'listening')

  const publicKey = new X509Certificate(pem).publicKey.export({ type: 'spki', format: 'der' })
  const fingerprint = createHash('sha256').update(publicKey).digest('base64')
  return {
    origin: `https://localhost:${(server.address() as AddressInfo).port}`,
    // Trusts this certificate. A browser that only ignores its errors switches off its cache.
    browserArgs: [`--ignore-certificate-errors-spki-list=${fingerprint}`],
  }
}
