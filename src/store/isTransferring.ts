import type { RootState } from './models'

/** Whether something is being imported into the account, or sent in its name: that breaks off when somebody else comes. */
export const isTransferring = ({ externalData, online }: RootState): boolean =>
  externalData.importItem !== '' ||
  online.share.some(({ progress = 1 }) => progress < 1) ||
  online.upload.some(({ progress }) => progress !== undefined)
