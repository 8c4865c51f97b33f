/*
 * Serves a canvas painter from a worker, with `paint` replaced so that its bitmap goes back
 * wrapped in `Moved`.
 */
import { type Endpoint, Moved, serve } from '@/platform/worker/channel'
import { canvasPainter } from './canvasPainter'
import type { Picture } from './picture'

const painter = canvasPainter()

serve(self as unknown as Endpoint, {
  painter: {
    ...painter,
    async paint(picture: Picture) {
      const bitmap = await painter.paint(picture)
      return new Moved(bitmap, [bitmap])
    },
  },
})
