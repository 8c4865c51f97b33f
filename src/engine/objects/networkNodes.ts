/** The dataset with the nodes of a network. It belongs to the dataset of the edges and goes where that goes. */
export const nodesOf = (network: string): string => `${network}_Node`
