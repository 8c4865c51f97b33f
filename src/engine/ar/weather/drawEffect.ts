import type { Effect } from './effects'

/** Seconds between two flashes, and how long one lasts. Rare and soft: nobody's eyes are to suffer. */
const [pause, flash] = [7, 0.6]

/** Draws one moment of an effect, `time` in seconds. The same moment looks the same each time. */
export function drawEffect(pen: CanvasRenderingContext2D, effect: Effect, time: number): void {
  const { width, height } = pen.canvas
  const unit = Math.min(width, height)
  pen.clearRect(0, 0, width, height)
  const glow = effect.flashes ? 1 - (time % pause) / flash : 0
  if (glow > 0) {
    pen.fillStyle = `rgba(255, 255, 255, ${0.3 * glow})`
    pen.fillRect(0, 0, width, height)
  }
  for (let n = 0; n < effect.count; n++) {
    const chance = (salt: number) => fraction(Math.sin((n + 1) * 12.9898 + salt * 78.233) * 43758.5453)
    const between = ([least, most]: [number, number], salt: number) => least + chance(salt) * (most - least)
    const size = between(effect.size, 1) * unit
    const speed = between(effect.fall, 2) * unit
    const swing = Math.sin(time * (0.5 + chance(3)) + n) * effect.sway * unit
    // Clouds stay in the sky; all the rest comes in above the picture and leaves it below.
    const isCloud = effect.shape === 'cloud'
    const [wide, high] = [width + 2 * size, isCloud ? height * 0.4 : height + 2 * size]
    const x = wrap(chance(4) * wide + effect.drift * unit * time + swing, wide) - size
    const y = wrap(chance(5) * high + speed * time, high) - (isCloud ? 0 : size)
    pen.save()
    pen.translate(x, y)
    if (effect.spins) pen.rotate(time * (chance(6) - 0.5) * 2 + n)
    pen.fillStyle = pen.strokeStyle = effect.colors[n % effect.colors.length]!
    shapes[effect.shape](pen, size, effect.drift)
    pen.restore()
  }
}

const fraction = (number: number) => number - Math.floor(number)
const wrap = (number: number, whole: number) => fraction(number / whole) * whole

type Draw = (pen: CanvasRenderingContext2D, size: number, drift: number) => void

const disc = (pen: CanvasDrawPath & CanvasPath, x: number, y: number, radius: number) => {
  pen.beginPath()
  pen.arc(x, y, radius, 0, 2 * Math.PI)
  pen.fill()
}

const shapes: Record<Effect['shape'], Draw> = {
  flake: (pen, size) => disc(pen, 0, 0, size / 2),
  star(pen, size) {
    pen.lineWidth = size / 12
    pen.lineCap = 'round'
    pen.beginPath()
    for (let arm = 0; arm < 6; arm++) {
      pen.rotate(Math.PI / 3)
      pen.moveTo(0, 0)
      pen.lineTo(0, size / 2)
      for (const side of [-1, 1]) {
        pen.moveTo(0, size * 0.3)
        pen.lineTo(side * size * 0.13, size * 0.42)
      }
    }
    pen.stroke()
  },
  petal(pen, size) {
    pen.beginPath()
    pen.moveTo(0, -size / 2)
    pen.bezierCurveTo(size / 2, -size / 3, size / 3, size / 2, 0, size / 2)
    pen.bezierCurveTo(-size / 3, size / 2, -size / 2, -size / 3, 0, -size / 2)
    pen.fill()
  },
  leaf(pen, size) {
    pen.beginPath()
    pen.moveTo(0, -size / 2)
    pen.quadraticCurveTo(size / 2, 0, 0, size / 2)
    pen.quadraticCurveTo(-size / 2, 0, 0, -size / 2)
    pen.fill()
    pen.strokeStyle = '#00000055'
    pen.lineWidth = size / 25
    pen.beginPath()
    pen.moveTo(0, -size / 2)
    pen.lineTo(0, size * 0.65)
    pen.stroke()
  },
  drop(pen, size, drift) {
    pen.lineWidth = Math.max(1, size / 24)
    pen.beginPath()
    pen.moveTo(0, 0)
    pen.lineTo(drift * size * 0.5, size)
    pen.stroke()
  },
  cloud(pen, size) {
    const { width, height } = cloudRoom
    const picture = cloudPicture(String(pen.fillStyle))
    pen.drawImage(picture, (-width / 2) * size, (-height / 2) * size, width * size, height * size)
  },
}

/** What a cloud and its soft edge take up, in parts of its size. */
const cloudRoom = { width: 1.2, height: 0.95 }
/** Pixels for a cloud's size. It is soft, so more would show nothing more. */
const cloudSize = 256
const clouds = new Map<string, OffscreenCanvas>()

/** A cloud of this colour. To blur one takes longer than all else that an effect draws, so that is done once. */
function cloudPicture(color: string): OffscreenCanvas {
  const known = clouds.get(color)
  if (known) return known
  const { width, height } = cloudRoom
  const picture = new OffscreenCanvas(width * cloudSize, height * cloudSize)
  const pen = picture.getContext('2d')!
  pen.scale(cloudSize, cloudSize)
  pen.translate(width / 2, height / 2)
  pen.fillStyle = color
  pen.filter = `blur(${cloudSize / 16}px)`
  for (const [x, y, radius] of [
    [0, 0, 0.22],
    [0.24, 0.05, 0.16],
    [-0.25, 0.06, 0.15],
    [0.1, -0.1, 0.17],
    [-0.11, -0.07, 0.15],
  ] as const)
    disc(pen, x, y, radius)
  clouds.set(color, picture)
  return picture
}
