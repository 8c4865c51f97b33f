/** Every account has a folder of its own in here. */
export const users = '/Quorvi/User'
