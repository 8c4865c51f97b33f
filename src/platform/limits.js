// What devices and their host both hold to.

/** Characters of a letter. The service hangs up on whoever sends much more at once. */
export const longestLetter = 1_000_000
/** Bytes of a file's name. Devices take no file under a longer one. */
export const longestFileName = 200
/** Milliseconds before the end of the host's certificate when people hear of it. Those that renew themselves do so earlier. */
export const certificateNotice = 10 * 24 * 3_600_000
