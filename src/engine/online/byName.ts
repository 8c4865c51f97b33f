type Found = Promise<readonly { id: string }[]>
type Change = (id: string) => Promise<boolean>

/** Whoever has sent something twice under a name means the later one, which is the first. False when there is none. */
export async function toNewest(found: Found, change: Change): Promise<boolean> {
  const [newest] = await found
  return newest ? change(newest.id) : false
}

/** What nobody is to find or read under a name any more: an earlier one would only take its place. */
export async function toAll(found: Found, change: Change): Promise<boolean> {
  const all = await found
  let isDone = all.length > 0
  // The newest goes last: until then things are as they were.
  for (const { id } of all.toReversed()) isDone = isDone && (await change(id))
  return isDone
}
