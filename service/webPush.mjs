import {
  createCipheriv,
  createECDH,
  createHmac,
  createPrivateKey,
  hkdfSync,
  randomBytes,
  sign,
} from 'node:crypto'

const curve = 'prime256v1'
/** Seconds that a pass is good for. */
const passTime = 12 * 3600

function newKeys() {
  const keys = createECDH(curve)
  keys.generateKeys()
  return keys
}

/**
 * A text that only one browser can read, whoever passes it on (RFC 8291). It may have some 3900 bytes.
 * @param {{ p256dh: string, auth: string }} browser its keys, as it has told them
 * @param {string} text
 */
export function encryptFor({ p256dh, auth }, text, salt = randomBytes(16), own = newKeys()) {
  const theirs = Buffer.from(p256dh, 'base64url')
  const ours = own.getPublicKey()
  /** @type {(secret: Buffer, salt: Buffer, info: string | Buffer, length: number) => Buffer} */
  const derive = (...from) => Buffer.from(hkdfSync('sha256', ...from))
  const both = Buffer.concat([Buffer.from('WebPush: info\0'), theirs, ours])
  const secret = derive(own.computeSecret(theirs), Buffer.from(auth, 'base64url'), both, 32)
  const cipher = createCipheriv(
    'aes-128-gcm',
    derive(secret, salt, 'Content-Encoding: aes128gcm\0', 16),
    derive(secret, salt, 'Content-Encoding: nonce\0', 12),
  )
  // One record of at most 4096 bytes, and the length of our key.
  const head = Buffer.from([0, 0, 16, 0, ours.length])
  const content = [cipher.update(`${text}\x02`, 'utf8'), cipher.final(), cipher.getAuthTag()]
  return Buffer.concat([salt, head, ours, ...content])
}

/**
 * Who sends, as browsers and their push services know this server (RFC 8292). The same secret gives the same sender.
 * @param {string} secret
 */
export function senderOf(secret) {
  const keys = createECDH(curve)
  keys.setPrivateKey(createHmac('sha256', secret).update('notices').digest())
  const open = keys.getPublicKey()
  const [x, y] = [open.subarray(1, 33), open.subarray(33)].map((part) => part.toString('base64url'))
  const d = keys.getPrivateKey('base64url')
  const key = createPrivateKey({ format: 'jwk', key: { kty: 'EC', crv: 'P-256', d, x, y } })
  const part = (/** @type {object} */ content) => Buffer.from(JSON.stringify(content)).toString('base64url')
  const publicKey = open.toString('base64url')

  return {
    publicKey,
    /** Goes along with what is sent to an address. @param {string} address @param {string} site where we are met */
    passFor(address, site) {
      const exp = Math.floor(Date.now() / 1000) + passTime
      const said = `${part({ typ: 'JWT', alg: 'ES256' })}.${part({ aud: new URL(address).origin, exp, sub: site })}`
      const signature = sign('sha256', Buffer.from(said), { key, dsaEncoding: 'ieee-p1363' })
      return `vapid t=${said}.${signature.toString('base64url')}, k=${publicKey}`
    },
  }
}
