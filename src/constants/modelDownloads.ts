/**
 * Models that an edition offers for download: the address of its online service, the account that publishes them there, and
 * the SHA-256 of each archive, in hexadecimal letters, by the model's name. A model without one isn't offered.
 */
export const modelDownloads: { service: string; publisher: string; digests: Record<string, string> } = {
  service: '',
  publisher: '',
  digests: {},
}
