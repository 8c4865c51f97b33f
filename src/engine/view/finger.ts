/** Half the width of a finger, in layout units. */
export const finger = 12
