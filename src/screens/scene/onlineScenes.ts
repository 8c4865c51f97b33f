/** A scene that a server gives out. */
export interface OnlineScene {
  name: string
  server: string
}

/** Those that were added since the application started. */
export const onlineScenes: OnlineScene[] = []

/** The whole address of a service as it was typed; nothing when it is none. */
export function sceneAddress(typed: string): string | undefined {
  const text = typed.trim()
  if (!text) return undefined
  const address = /^[a-z][\w+.-]*:\/\//i.test(text) ? text : `http://${text}`
  return /^https?:\/\/[^/]/i.test(address) && URL.canParse(address) ? address : undefined
}
