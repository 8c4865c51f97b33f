const stem = (name: string) => name.replace(/(?<=.)\.[^.]*$/, '')

/** Whether a file says more about another one beside it: it has its name, with another ending or a further one. */
export function belongsTo(name: string, main: string): boolean {
  const [one, other] = [name, main].map((each) => each.toLowerCase()) as [string, string]
  return stem(one) === stem(other) || one.startsWith(`${other}.`)
}
