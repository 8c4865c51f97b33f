/** In whose names the host and a team's service publish by themselves. Nobody else may go by them. */
export const publishers = {
  samples: 'quorvi.samples',
  articles: 'quorvi.articles',
  packages: 'quorvi.packages',
}
