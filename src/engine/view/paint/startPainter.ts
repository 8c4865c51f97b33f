import { connect } from '@/platform/worker/channel'
import { startWorker } from '@/platform/worker/startWorker'
import type { Painter } from './picture'

/** A painter in a worker, and the way to end it. */
export function startPainter(): { painter: Painter; stop(): void } {
  const worker = startWorker(
    () => new Worker(new URL('./painter.worker.ts', import.meta.url), { type: 'module' }),
  )
  return { painter: connect(worker).service<Painter>('painter'), stop: () => worker.terminate() }
}
