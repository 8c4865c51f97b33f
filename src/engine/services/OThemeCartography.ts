import type { Session } from '../session'
import { ThemeData } from '../theme/ThemeData'
import { createThemeChanges } from './themeChanges'
import { createThemeCreation } from './themeCreation'
import { createThemeSources } from './themeSources'

/** Thematic layers. Nearly all operations take one record, which names a layer or a dataset and what to set. */
export function createOThemeCartography(session: Session) {
  const values = new ThemeData(session)
  return {
    ...createThemeCreation(session, values),
    ...createThemeChanges(session, values),
    ...createThemeSources(session, values),
  }
}
