/**
 * Holds the English agreement texts, whose keys every translation repeats.
 */
export const Protocol = {
  PROTOCOL: 'Orvane User Service Agreement',
  AGREE: 'Agree',
  READ_AND_AGREE: "I've read and agree to the above terms",
}
