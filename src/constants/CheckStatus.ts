/** States of a check box or radio button. */
export const CheckStatus = {
  UN_CHECK: 0,
  CHECKED: 1,
  UN_CHECK_DISABLE: 2,
  CHECKED_DISABLE: 3,
} as const

export type CheckStatus = (typeof CheckStatus)[keyof typeof CheckStatus]
