/** What guidance in the camera's picture tells. */
export const guidanceEvents = { arrived: 'onArriveDestination', astray: 'onDeviatedPath' } as const
