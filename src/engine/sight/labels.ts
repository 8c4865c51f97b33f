import table from './models/things.txt?raw'

const [languages = [], ...names] = table
  .trim()
  .split('\n')
  .map((line) => line.split('\t'))

/** What the built-in model tells apart, in a language of the application. */
export function builtInLabels(language: string): string[] {
  const column = Math.max(0, languages.indexOf(language))
  return names.map((row) => row[column]!)
}

/** The labels of a model, one a line. */
export function labelsIn(text: string): string[] {
  const labels = text.split(/\r?\n/).map((line) => line.trim())
  // Lists for finding things often begin with a class that no model answers.
  return labels[0] === '???' ? labels.slice(1) : labels
}
