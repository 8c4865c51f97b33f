import type { ThemeParams } from './themeForm'

interface Kind<Theme> {
  new (): { createObjClone(theme: never): Promise<Theme | undefined> }
}

/** A copy of the theme that the layer has, to be worked on. Nothing when it has none of this kind. */
export async function ownTheme<Theme extends object>(
  kind: Kind<Theme>,
  { layer, isThemeLayer }: ThemeParams,
): Promise<Theme | undefined> {
  const own = isThemeLayer ? await layer.getTheme() : undefined
  return own instanceof kind ? new kind().createObjClone(own as never) : undefined
}
