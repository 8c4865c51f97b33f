import { bufferDataset } from '../analysis/bufferDataset'
import { clipDatasets } from '../analysis/clipDatasets'
import { interpolateDataset } from '../analysis/interpolateDataset'
import { overlayDatasets } from '../analysis/overlayDatasets'
import { projectDataset } from '../analysis/projectDataset'
import { registerDataset } from '../analysis/registerDataset'
import { thiessenDataset } from '../analysis/thiessenDataset'
import type { DataFile } from '../data/DataFile'
import { withDatasource } from '../data/formats/withDatasource'
import type { DataHandle } from '../data/storage/DataHandle'
import { networkDataset } from '../roads/networkDataset'

/** What a job of the side worker gets. It makes its results in `into`, which is empty. */
export interface SideJob<Order> {
  from: DataFile
  /** The datasets that it was given, as they are called in `from`. */
  names: string[]
  into: DataFile
  order: Order
  /** Takes the share that is done, from 0 to 1. */
  tell(share: number): void
  /** Takes how many objects could not be worked out; all others are there. */
  leaveOut(count: number): void
  /** Takes the content of a file that it has made besides. */
  hand(content: Uint8Array): void
}

/** All long work on datasets, by name: a new kind is one function and a line here. Each answers what it has made. */
const all = {
  clip: clipDatasets,
  project: projectDataset,
  register: registerDataset,
  buffer: bufferDataset,
  overlay: overlayDatasets,
  thiessen: thiessenDataset,
  interpolate: interpolateDataset,
  network: networkDataset,
}

export type SideJobName = keyof typeof all
type Orders = { [Name in SideJobName]: Parameters<(typeof all)[Name]>[0]['order'] }
export type OrderOf<Name extends SideJobName> = Orders[Name]

const jobs: { [Name in SideJobName]: (job: SideJob<Orders[Name]>) => Promise<string[]> } = all

/** Files of the work: both are datasources, the second one still to be made. */
export type RunSideJob = <Name extends SideJobName>(
  name: Name,
  files: { from: string; into: string },
  names: string[],
  order: OrderOf<Name>,
  tell: (share: number) => void,
  leaveOut: (count: number) => void,
  hand: (content: Uint8Array) => void,
) => Promise<string[]>

export const runSideJob =
  (open: (path: string, create: boolean) => Promise<DataHandle>): RunSideJob =>
  async (name, files, names, order, tell, leaveOut, hand) =>
    withDatasource(await open(files.from, false), async (from) =>
      withDatasource(
        await open(files.into, true),
        (into) => jobs[name]({ from, names, into, order, tell, leaveOut, hand }),
        true,
      ),
    )
