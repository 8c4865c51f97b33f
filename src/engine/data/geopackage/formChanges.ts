import type { Database } from '../storage/Database'

/** Leads from one form of our data files to the next. What earlier versions read and write as well is no new form. */
export type FormChange = (db: Database) => void

/** The first leads from form 1 to form 2. With each, files of the form that it ends join the saved ones that tests open. */
export const formChanges: readonly FormChange[] = []
