let end = async () => {}

/** Whoever started the application says how it ends. */
export const onExit = (ending: () => Promise<void>): void => {
  end = ending
}

/** Ends the application. Rejects when it goes on. */
export const exitApplication = () => end()
