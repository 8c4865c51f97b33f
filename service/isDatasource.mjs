import { open } from 'node:fs/promises'

const start = 'SQLite format 3\0'

/** Whether a file is a datasource as devices have it, with no archive around it. @param {string} path */
export async function isDatasource(path) {
  const file = await open(path)
  try {
    const { buffer } = await file.read(Buffer.alloc(start.length), 0, start.length, 0)
    return buffer.toString('latin1') === start
  } finally {
    await file.close()
  }
}
