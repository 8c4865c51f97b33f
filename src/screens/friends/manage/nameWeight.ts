/** The most that a name may weigh. */
export const heaviestName = 40

/** How long a name is where Chinese characters take the room of two letters. */
export const nameWeight = (name: string): number =>
  name
    .split('')
    .reduce((weight, letter) => weight + (letter === '^' || letter.charCodeAt(0) > 127 ? 2 : 1), 0)
