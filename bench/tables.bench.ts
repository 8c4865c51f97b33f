/*
 * Measures the attribute table with 100 and with 100,000 objects, to see whether its speed depends
 * on the number of rows. Both tests open the table, jump down and note the time until values show;
 * the large one also jumps to the middle and flings. The timing runs inside the page, frame by
 * frame.
 */
import type { Page } from '@playwright/test'
import { openTable } from '../journeys/fixtures/attributeTable'
import { test as withMap } from '../journeys/fixtures/siteMap'
import { note } from './measure'

const turns = 7

/** Milliseconds until a jump of the scroll bar beyond the rows that are held shows values there. */
async function timeToRows(page: Page, height: number): Promise<number> {
  return page.getByRole('grid').evaluate(async (grid, top) => {
    const { left, right, bottom, top: edge } = grid.getBoundingClientRect()
    // Looks at the row in the middle of the grid as the eye would see it. Only rows past 60 count,
    // so those from before the jump don't end the wait; without a row the number is NaN and the
    // answer false.
    const values = () => {
      const row = document
        .elementFromPoint((left + right) / 2, (edge + bottom) / 2)
        ?.closest('[aria-rowindex]')
      return (
        Number(row?.getAttribute('aria-rowindex')) > 60 &&
        row?.querySelector('[role="gridcell"]')?.textContent
      )
    }
    const start = performance.now()
    grid.scrollTop = top
    // Gives up after ten seconds and answers about 10,000 instead of failing.
    while (!values() && performance.now() < start + 10_000) await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, height)
}

/** Scrolls like a quick finger. Answers the longest frame and how many rows in sight were empty, in percent. */
async function fling(page: Page): Promise<{ longest: number; empty: number }> {
  return page.getByRole('grid').evaluate(async (grid) => {
    let [longest, seen, empty] = [0, 0, 0]
    // Starts at a frame, so the first difference is a whole frame too.
    let last = await new Promise<number>(requestAnimationFrame)
    for (let frame = 0; frame < 180; frame++) {
      // 180 frames of 60 pixels make a way of 10,800 pixels, as long as the table reaches that
      // far.
      grid.scrollTop += 60
      const now = await new Promise<number>(requestAnimationFrame)
      longest = Math.max(longest, now - last)
      last = now
      const { top, bottom } = grid.getBoundingClientRect()
      for (const row of grid.querySelectorAll('[role="rowgroup"] [role="row"]')) {
        const place = row.getBoundingClientRect()
        // Rows that are held above or below the visible part don't count.
        if (place.bottom < top || place.top > bottom) continue
        // A row is counted anew in each frame that shows it, so the share weighs how long rows
        // stay empty.
        seen++
        if (!row.querySelector('[role="gridcell"]')?.textContent) empty++
      }
    }
    return { longest, empty: (100 * empty) / seen }
  })
}

/**
 * Carries the middle of the 100 rows to the test with 100,000. That one therefore has to run
 * second and in the same process.
 */
const middles: number[] = []

for (const wells of [100, 100_000])
  withMap(`the attribute table of ${wells} objects`, async ({ app, map }) => {
    await map.make({ wells, withBaseMap: false })
    const taken: number[] = []
    for (let turn = 0; turn < turns; turn++) {
      await openTable(app, 'Wells@Site')
      // The map beneath has been drawn anew.
      await app.page.waitForTimeout(500)
      taken.push(await timeToRows(app.page, 3400))
      await app.control('Map').last().tap()
      // The next turn must open the table anew, not find the old one still there.
      await app.page.getByRole('grid').waitFor({ state: 'detached' })
    }
    // Seven turns sorted by size: the value at index 3.
    const middle = taken.sort((a, b) => a - b)[Math.floor(turns / 2)]!
    note(`${wells} rows: next page in sight (ms)`, middle)
    middles.push(middle)
    if (wells === 100) return

    // A figure near 1 means that the number of rows hardly matters.
    note('next page of 100,000 rows, times that of 100', middle / middles[0]!)
    await openTable(app, 'Wells@Site')
    note(`${wells} rows: the middle of the table in sight (ms)`, await timeToRows(app.page, 2_000_000))
    const { longest, empty } = await fling(app.page)
    note(`${wells} rows: longest frame of a fling (ms)`, longest)
    note(`${wells} rows: rows in sight without values in a fling (%)`, empty)
  })
