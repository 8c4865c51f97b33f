/** A receiver beside the device, reached by cable or radio. */
export interface ExternalReceiver {
  name: string
  /** Hands over what the receiver sends; the answer ends that. */
  open(hear: (text: string) => void, lose: (reason: string) => void): Promise<() => Promise<void>>
}

/** One way to reach receivers, where the browser has it. */
export interface ReceiverPort {
  /** Those that the user has allowed before. */
  known(): Promise<ExternalReceiver[]>
  /** Lets the user choose one; nothing when none was chosen. The browser allows it only right after a tap. */
  choose(): Promise<ExternalReceiver | undefined>
}
