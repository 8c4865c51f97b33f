/*
 * Runs the chart objects against a test map, through the same ids that callers use. The first test
 * follows charts from their data to their disposal, watching overlays, legend and timers; the
 * second shows that chart data refer to their bars and do not copy them.
 */
import { expect, test, vi } from 'vitest'
import { openTestMap } from '@/engine/edit/testMap'
import { chartsOf } from '../charts/MapCharts'
import { createChartDataObjects } from './chartDataObjects'
import { createChartObjects } from './chartObjects'
import { HeldObjects } from './HeldObjects'

test('a chart is on the map from its data until it goes, and its legend says what its colours mean', async () => {
  const { session, overlays } = await openTestMap([])
  const held = new HeldObjects(session)
  const { JSChartPoint, JSChartView, JSColorScheme, JSGridHotChart, JSRelationalPointChart } =
    createChartObjects(held)
  const control = held.the('mapControl')
  const points = await Promise.all(
    [1, 9].map(async (value, place) => {
      const { _chartpointId: chartPointId } = await JSChartPoint.createObj(value, place / 100, 0)
      return { chartPointId }
    }),
  )
  const { gridHotChartId: grid } = await JSGridHotChart.createObj(control)
  const { colorSchemeId: scheme } = await JSColorScheme.createObj()
  await JSColorScheme.setColors(scheme, [[255, 255, 0], '#FF0000'])
  // One bound parts two colours: values below 5 get the first and values from 5 on the second.
  // Only the first has a label, so the legend has to word the second itself.
  await JSColorScheme.setSegmentValue(scheme, [5])
  await JSColorScheme.setSegmentLable(scheme, ['few'])
  await JSGridHotChart.setColorScheme(grid, scheme)
  await JSChartView.setTitle(grid, 'Wells')
  await JSChartView.addChartDataWithTime(grid, points, 'May')
  // Counts the items in each overlay: `[2]` is one overlay with two items, while `[]` means that
  // no overlay is left, not even an empty one.
  const onMap = () => [...overlays.values()].map((items) => items.length)
  expect(onMap()).toEqual([2])
  expect(chartsOf(session).legends()).toMatchObject([
    {
      title: 'Wells',
      items: [
        { title: 'few', color: '#ffff00' },
        { title: '5 <= X < max', color: '#FF0000' },
      ],
    },
  ])
  // A tag that no data carry takes nothing away.
  await JSChartView.removeChartDataWithTimeTag(grid, 'June')
  expect(onMap()).toEqual([2])
  await JSChartView.removeChartDataWithTimeTag(grid, 'May')
  expect(onMap()).toEqual([])

  // Has to come before the animation starts, or its timer would be a real one that `getTimerCount`
  // does not see.
  vi.useFakeTimers()
  const { relationalPointChartId: ways } = await JSRelationalPointChart.createObj(control)
  await JSChartView.addChartData(ways, points[0]!)
  await JSRelationalPointChart.setAnimation(ways, true)
  expect(vi.getTimerCount()).toBe(1)
  await JSChartView.dispose(ways)
  // Disposing must stop the timer as well as clear the overlay.
  expect([vi.getTimerCount(), onMap()]).toEqual([0, []])
  vi.useRealTimers()
  // The id of a disposed chart is no longer known, so using it again rejects.
  await expect(JSChartView.update(ways)).rejects.toThrow('stands for nothing')
})

test('chart data say what their bars say now', async () => {
  const { session } = await openTestMap([])
  const { JSBarChartData, JSBarChartDataItem, JSChartData } = createChartDataObjects(new HeldObjects(session))
  const { _OVBarChartDataItemId: bar } = await JSBarChartDataItem.createObj(3, 'May', [0, 128, 255])
  const { _barchartdataId: data } = await JSBarChartData.createObj('Wells', [bar])
  // Changed after the bar went into the data, so reading 5 and not 3 proves that bars are looked
  // up late. In the colour, 128 is 80 in hexadecimal, hence "#0080ff".
  await JSBarChartDataItem.setValue(bar, 5)
  expect(await JSChartData.read(data)).toMatchObject({
    label: 'Wells',
    values: [{ value: 5, label: 'May', color: '#0080ff' }],
  })
})
