export interface TransferHandlers<Result = boolean> {
  /** 0 to 100. */
  onProgress?: (percent: number) => void
  /** True: all of it has arrived. */
  onResult?: (result: Result) => void
}

/** Tells the one who began a transfer how it ended, and answers the same. */
export async function transfer(work: Promise<unknown>, handlers?: TransferHandlers): Promise<boolean> {
  const hasArrived = await work.then(
    () => true,
    (error) => {
      console.warn(`A transfer failed: ${error instanceof Error ? error.message : error}`)
      return false
    },
  )
  handlers?.onResult?.(hasArrived)
  return hasArrived
}
