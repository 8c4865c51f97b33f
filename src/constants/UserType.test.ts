/*
 * Asks all three questions of each account and joins the sides that say yes, so an account that
 * counts for two sides fails just like one on the wrong side.
 */
import { expect, test } from 'vitest'
import { UserType } from './UserType'

test.each([
  ['probation_user', 'guest'],
  ['common_user', 'online'],
  ['all_module_vip_user', 'online'],
  ['collection_vip_user', 'online'],
  ['theme_map_vip_user', 'online'],
  ['Zandor_common_user', 'portal'],
  ['some_other_user', ''],
  [undefined, ''],
])('an account of kind %s is: %s', (userType, side) => {
  const user = { userType }
  const sides = [
    UserType.isProbationUser(user) && 'guest',
    UserType.isOnlineUser(user) && 'online',
    UserType.isZandorUser(user) && 'portal',
  ]
  expect(sides.filter(Boolean).join()).toBe(side)
})
