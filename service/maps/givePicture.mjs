import { readFile } from 'node:fs/promises'
import { giveFile } from '../answers.mjs'

const plain =
  '<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" viewBox="0 0 120 120"><path fill="#e3e9d0" d="M0 0h120v120H0z"/>' +
  '<path fill="#b9d7e8" d="M0 84c30-14 46 10 72-4s30-24 48-22v62H0z"/><path fill="none" stroke="#fff" stroke-width="5" ' +
  'd="M22 0c4 30 30 34 34 62s-8 36-4 58M0 34c34 10 80-14 120 2"/></svg>'

/**
 * The same within an address. A page that may reach nothing else of ours has no session with which it could ask for it.
 * @param {string} path
 * @param {import('./readMaps.mjs').BroughtMap} map
 */
export async function pictureAsAddress(path, { picture }) {
  const content = picture ? await readFile(path) : Buffer.from(plain)
  return `data:${picture ?? 'image/svg+xml'};base64,${content.toString('base64')}`
}

/**
 * The picture of a map, or a plain one where there is none.
 * @param {import('../answers.mjs').Response} response
 * @param {string} path
 * @param {import('./readMaps.mjs').BroughtMap | undefined} map
 */
export async function givePicture(response, path, map) {
  if (map?.picture) return giveFile(response, path, { 'Content-Type': map.picture })
  response
    .writeHead(200, { 'Content-Type': 'image/svg+xml', 'Content-Security-Policy': 'sandbox' })
    .end(plain)
}
