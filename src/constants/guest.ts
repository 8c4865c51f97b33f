import { UserType } from './UserType'

/** Who works without an account. */
export const guest = { userName: 'Customer', userType: UserType.PROBATION_USER }
