// What devices and a team's service both hold to.

/** Characters of a letter. The service hangs up on whoever sends much more at once. */
export const longestLetter = 1_000_000
/** Bytes of a file's name. Devices take no file under a longer one. */
export const longestFileName = 200
