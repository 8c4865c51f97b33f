/** The tags of a photo, as a camera writes them: the beginning of a JPEG file, or all of it before `picture`. */
export function taggedPicture(
  [longitude, latitude]: readonly [number, number],
  time: string,
  picture: Uint8Array = Uint8Array.of(0xff, 0xd8, 0xff, 0xd9),
  little = true,
): Uint8Array<ArrayBuffer> {
  // Places in these 240 bytes count from their own start: header 0, main directory 8, time
  // directory 40, place directory 60, time text 120, latitude 144, longitude 168. Each part must
  // end before the next begins.
  const tiff = new DataView(new ArrayBuffer(240))
  const entry = (at: number, [name, type, count, value]: readonly number[]) => {
    tiff.setUint16(at, name!, little)
    tiff.setUint16(at + 2, type!, little)
    tiff.setUint32(at + 4, count!, little)
    // A letter and its closing zero fit into the value itself and must start at its first byte.
    // Written as a 32-bit number, big end first, the letter would land in the fourth.
    if (type === 2 && count === 2) tiff.setUint8(at + 8, value!)
    else tiff.setUint32(at + 8, value!, little)
  }
  const directory = (at: number, entries: (readonly number[])[]) => {
    tiff.setUint16(at, entries.length, little)
    for (const [place, each] of entries.entries()) entry(at + 2 + 12 * place, each)
  }
  const angle = (at: number, degrees: number) => {
    // Minutes stay 0 and the seconds carry the whole rest: 70.25 gives 70, 0 and 9,000,000 /
    // 10,000 = 900 seconds, a quarter of a degree.
    const parts = [Math.floor(degrees), 0, Math.round((degrees % 1) * 36_000_000)]
    for (const [place, part] of parts.entries()) {
      tiff.setUint32(at + 8 * place, part, little)
      tiff.setUint32(at + 8 * place + 4, place === 2 ? 10_000 : 1, little)
    }
  }
  tiff.setUint16(0, little ? 0x4949 : 0x4d4d)
  tiff.setUint16(2, 42, little)
  tiff.setUint32(4, 8, little)
  directory(8, [
    [0x8769, 4, 1, 40],
    [0x8825, 4, 1, 60],
  ])
  directory(40, [[0x9003, 2, 20, 120]])
  directory(60, [
    [1, 2, 2, (latitude < 0 ? 'S' : 'N').charCodeAt(0)],
    [2, 5, 3, 144],
    [3, 2, 2, (longitude < 0 ? 'W' : 'E').charCodeAt(0)],
    [4, 5, 3, 168],
  ])
  for (const [place, letter] of [...time].entries()) tiff.setUint8(120 + place, letter.charCodeAt(0))
  angle(144, Math.abs(latitude))
  angle(168, Math.abs(longitude))
  // The length counts its own two bytes and the six of the mark, but not the marker before it: 2 +
  // 6 + 240 = 248.
  const size = 2 + 6 + tiff.byteLength
  const head = [0xff, 0xd8, 0xff, 0xe1, size >> 8, size & 255, 0x45, 0x78, 0x69, 0x66, 0, 0]
  // The head already has the two starting bytes of a JPEG, so those of the picture are left out.
  return Uint8Array.from([...head, ...new Uint8Array(tiff.buffer), ...picture.subarray(2)])
}
