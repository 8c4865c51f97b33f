export interface Clipboard {
  /** Rejects when the browser forbids it, as it does without a tap just before. */
  write(text: string): Promise<void>
  read(): Promise<string>
}

export const clipboard: Clipboard = {
  write: (text) => navigator.clipboard.writeText(text),
  read: () => navigator.clipboard.readText(),
}
