const kinds = {
  PROBATION_USER: 'probation_user',
  COMMON_USER: 'common_user',
  ALL_MODULE_VIP_USER: 'all_module_vip_user',
  COLLECTION_IVP_USER: 'collection_vip_user',
  THEME_MAP_VIP_USER: 'theme_map_vip_user',
  ZANDOR_COMMON_USER: 'Zandor_common_user',
} as const

type Account = { userType?: string } | null | undefined

const onlineKinds: readonly (string | undefined)[] = [
  kinds.COMMON_USER,
  kinds.ALL_MODULE_VIP_USER,
  kinds.COLLECTION_IVP_USER,
  kinds.THEME_MAP_VIP_USER,
]

/** Kinds of account, and which side an account belongs to. */
export const UserType = {
  ...kinds,
  /** The guest, who works without an account. */
  isProbationUser: (user: Account) => user?.userType === kinds.PROBATION_USER,
  isOnlineUser: (user: Account) => onlineKinds.includes(user?.userType),
  /** An account of a portal server. */
  isZandorUser: (user: Account) => user?.userType === kinds.ZANDOR_COMMON_USER,
} as const

export type UserType = (typeof kinds)[keyof typeof kinds]
