/**
 * What the friend list is called among an account's data, where all its devices share it. Some devices of earlier days
 * have left out the ending. A team's service reads it there, too.
 */
export const friendListNames = ['friend.list.zip', 'friend.list']
