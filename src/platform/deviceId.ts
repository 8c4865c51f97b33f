/** Tells this device from the others of the same account. */
export function deviceId(): string {
  const known = localStorage.getItem('device')
  if (known) return known
  const id = crypto.randomUUID()
  localStorage.setItem('device', id)
  return id
}
