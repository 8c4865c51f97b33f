/** The well-known or proj text of a ".prj" file, or of the first element of an ".xml" file that holds one. */
export function definitionIn(text: string): string {
  if (!text.trimStart().startsWith('<')) return text
  const plain = text.replaceAll('&quot;', '"').replaceAll('&#34;', '"')
  return /(?:PROJCS|GEOGCS|PROJCRS|GEOGCRS)\s*\[[^<]*\]|EPSG:\d+|\+proj=[^<"']*/.exec(plain)?.[0] ?? text
}
