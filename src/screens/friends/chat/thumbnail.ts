/** What travels with a message, so that everybody sees at once what it is about. */
const box = { width: 60, height: 100 }

/** A small PNG of a picture, in Base64. */
export async function thumbnail(photo: Blob): Promise<string> {
  const image = await createImageBitmap(photo)
  const scale = Math.min(1, box.width / image.width, box.height / image.height)
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.round(image.width * scale)),
    Math.max(1, Math.round(image.height * scale)),
  )
  const brush = canvas.getContext('2d')!
  brush.imageSmoothingQuality = 'high'
  brush.drawImage(image, 0, 0, canvas.width, canvas.height)
  image.close()
  const bytes = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}
