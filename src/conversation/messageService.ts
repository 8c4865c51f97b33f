/**
 * How somebody who wants to send or fetch something now gets a connection, if there is none. Whoever keeps the connection sends
 * letters, too, and so sets this in place of being imported.
 */
export const messageService = { reach: async (): Promise<void> => {} }
