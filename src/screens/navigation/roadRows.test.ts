/*
 * Checks how one road becomes a line of text and an icon, in three languages. Each case runs
 * through roadRows between the fixed start and end rows.
 */
import { beforeAll, expect, test } from 'vitest'
import { loadLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { type PathSegment, roadRows } from './roadRows'

beforeAll(() => Promise.all(['CN', 'JA'].map(loadLanguage)))

// A roadLength of 0 gives way to length, and without either the road counts as 1 metre. A turnType
// of 0 does hold against dirToSwerve 4. Exactly 1000 stays in metres, while 1000.4 is told as
// 1.0Km.
test.each<[PathSegment, 'CN' | 'EN' | 'JA', string, string | undefined]>([
  [{ roadLength: 286.78, turnType: 3 }, 'EN', 'Going straight 286.78m and then turn left', 'icon_turn_left'],
  [{ roadLength: 0, length: 734.5, turnType: 12 }, 'EN', 'Going straight 734.50m', 'icon_arrive_destination'],
  [{ turnType: 0, dirToSwerve: 4 }, 'EN', 'Going straight 1.00m', 'icon_go_straight'],
  [{ length: 1000, dirToSwerve: 4 }, 'EN', 'Going straight 1000.00m and then turn right', 'icon_turn_right'],
  [{ length: 1000.4, turnType: 12 }, 'EN', 'Going straight 1.0Km', 'icon_arrive_destination'],
  [
    { length: 20, turnType: 8 },
    'EN',
    'Going straight 20.00m and then turn right and turn around to the left',
    undefined,
  ],
  [
    { routeName: '滨河路', roadLength: 230.456, turnType: 3 },
    'CN',
    '沿滨河路直行 230.46米 然后 左转弯',
    'icon_turn_left',
  ],
  [
    { routeName: '明治通り', roadLength: 230.456, turnType: 3 },
    'JA',
    '明治通りを直進 230.46m その後 左折',
    'icon_turn_left',
  ],
  [
    { routeName: 'Quay', roadLength: 5, turnType: 12 },
    'EN',
    'Going straight 5.00m',
    'icon_arrive_destination',
  ],
])('tells %o in %s', (segment, language, text, icon) => {
  GLOBAL.language = language
  // The PathPoint segment is dropped, so two segments yield one road row between the two ends.
  expect(roadRows([{ routeName: 'PathPoint', length: 9 }, segment])).toEqual([
    expect.objectContaining({ icon: 'icon_nav_start' }),
    { text, icon },
    expect.objectContaining({ icon: 'icon_nav_end' }),
  ])
})
