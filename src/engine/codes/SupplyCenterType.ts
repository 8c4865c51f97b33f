/** Whether a location analysis may, must or must not use a centre. */
export const SupplyCenterType = { NULL: 0, OPTIONALCENTER: 1, FIXEDCENTER: 2 } as const
