import { test } from '../journeys/fixtures/app'

export { test }

/** Does the work several times and notes the middle one of the times, in milliseconds. */
export async function measure(name: string, work: () => Promise<unknown>, times = 5): Promise<void> {
  const taken: number[] = []
  for (let turn = 0; turn < times; turn++) {
    const start = performance.now()
    await work()
    taken.push(performance.now() - start)
  }
  note(name, taken.sort((a, b) => a - b)[Math.floor(times / 2)] ?? 0)
}

/** Notes a figure that was measured elsewhere, inside the page for example. Less is better. */
export function note(name: string, figure: number): void {
  test.info().annotations.push({ type: 'figure', description: `${name}\t${figure}` })
}
