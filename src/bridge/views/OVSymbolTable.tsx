/*
 * Shows symbols as a grid of pressable cells, each with a picture drawn on a canvas and, if a text
 * size is given, a name. The symbols come from a library file or, without one, straight from the
 * caller. The measured width and the text size decide how many columns fit, and a change in that
 * number rebuilds the list. Choosing is left to the caller: a press is only reported, and isChosen
 * says what is framed.
 */
import { type ComponentProps, useCallback, useEffect, useState } from 'react'
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native'
import { defaultStyle } from '@/engine/document/defaultStyle'
import { type SymbolRecord, symbolsOfFile } from '@/engine/services/symbolLibraries'
import { drawSample } from '@/engine/symbols/drawSample'

/** Parts of a colour: 0 to 255, opacity 0 to 1. */
interface Channels {
  r: number
  g: number
  b: number
  a: number
}

export interface SymbolTableStyle {
  /** 1: the rows lie below each other. */
  orientation?: number
  /** Absent: the pictures stand alone. */
  textSize?: number
  /**
   * Shared evenly above and below each cell: 8, which also counts when it is absent, gives 4 on
   * either side.
   */
  lineSpacing?: number
  /**
   * Side of the square picture, 40 when absent.
   */
  imageSize?: number
  /** Symbols in a row, or fewer where their names have no room. */
  count?: number
  legendBackgroundColor?: Channels
  textColor?: Channels
  /**
   * Width of the list. Absent or 0 sets none.
   */
  width?: number
  height?: number
}

interface Properties extends ComponentProps<typeof View> {
  /** A library file and the path of the group to show. */
  source?: { filePath: string; path: string }
  /** Symbols to show when there is no source. */
  data?: SymbolRecord[]
  tableStyle?: SymbolTableStyle
  /** What a symbol is called on the screen, when not by its own name. */
  titleOf?(symbol: SymbolRecord): string
  /** The symbol in use is framed. */
  isChosen?(symbol: SymbolRecord): boolean
  onSymbolClick?(symbol: SymbolRecord): void
}

/** Symbols in rows, drawn as the map draws them. */
export function OVSymbolTable({
  source,
  data,
  tableStyle,
  titleOf = ({ name }) => name,
  isChosen = () => false,
  onSymbolClick,
  style,
  ...more
}: Properties) {
  // Unknown until the first layout. Until then the text size sets no limit to the columns.
  const [size, setSize] = useState<{ width: number; height: number }>()
  const symbols = useSymbols(source, data)
  // Given values win over measured ones, but the number of columns is reckoned from the measured
  // width.
  const look = { ...size, ...tableStyle }
  // Below seven letters' height in width, names would be torn.
  const most = size && look.textSize ? Math.floor(size.width / look.textSize / 7) : Number.POSITIVE_INFINITY
  // At a width of 360 and a text size of 14, 360 / 14 / 7 is 3.67, so at most 3 columns fit and
  // the usual 4 become 3. At a width of 90 the result would be 0; the lower bound keeps one
  // column.
  const count = Math.max(1, Math.min(look.count ?? 4, most))
  return (
    <View
      {...more}
      style={styles.frame}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
    >
      <FlatList
        // The number of columns can't change in place.
        key={count}
        style={[
          { backgroundColor: css(look.legendBackgroundColor) },
          look.width ? { width: look.width } : null,
          style,
        ]}
        data={symbols}
        extraData={isChosen}
        numColumns={count}
        initialNumToRender={12}
        keyExtractor={({ type, id }) => `${type}${id}`}
        renderItem={({ item }) => (
          <Pressable
            role="button"
            aria-label={titleOf(item)}
            aria-pressed={isChosen(item)}
            onPress={() => onSymbolClick?.(item)}
            style={({ pressed }) => [
              styles.cell,
              isChosen(item) && styles.chosen,
              {
                width: `${100 / count}%`,
                paddingVertical: (look.lineSpacing ?? 8) / 2,
                opacity: pressed ? 0.5 : 1,
              },
            ]}
          >
            <Picture symbol={item} size={look.imageSize ?? 40} color={look.textColor} />
            {look.textSize ? (
              <Text
                numberOfLines={3}
                style={[styles.title, { fontSize: look.textSize, color: css(look.textColor) }]}
              >
                {titleOf(item)}
              </Text>
            ) : null}
          </Pressable>
        )}
      />
    </View>
  )
}

/**
 * A file path takes precedence over data, even while the file is still being read or when it
 * couldn't be.
 */
function useSymbols(source: Properties['source'], data: SymbolRecord[] = none): SymbolRecord[] {
  const [found, setFound] = useState<SymbolRecord[]>(none)
  // The effect depends on the two strings, not on the object, so a caller may pass a new but equal
  // source at each render without the file being read again.
  const { filePath, path } = source ?? {}
  useEffect(() => {
    if (!filePath) return
    // Turned off when the source changes or the view goes, so that a slow answer for an earlier
    // file can't replace the symbols of a later one.
    let wanted = true
    symbolsOfFile(filePath, path)
      .catch((error: Error) => {
        console.error(`The symbols of ${filePath} can't be read: ${error.message}`)
        // A file that can't be read counts as one without symbols.
        return none
      })
      .then((symbols) => wanted && setFound(symbols))
    return () => {
      wanted = false
    }
  }, [filePath, path])
  return filePath ? found : data
}

/**
 * One array for all empty cases, so that the list gets the same data object from render to render.
 */
const none: SymbolRecord[] = []

function Picture({ symbol, size, color }: { symbol: SymbolRecord; size: number; color?: Channels }) {
  const ink = color ? hex(color) : '#26313A'
  // React calls a ref function again when it is a new one. Keeping it until symbol, size or ink
  // changes means that the canvas is redrawn just then and not at every render.
  const draw = useCallback(
    (canvas: HTMLCanvasElement | null) => {
      // React passes null when the canvas is taken away.
      if (!canvas) return
      const ratio = window.devicePixelRatio || 1
      const room = { width: size, height: size, ratio }
      // The canvas has device pixels while drawing goes on in layout units: size 40 at a ratio of
      // 2 gives 80 pixels, scaled by 2. Setting the width also resets the context, so the scale
      // doesn't add up when the same canvas is drawn again.
      canvas.width = size * ratio
      canvas.height = size * ratio
      const context = canvas.getContext('2d')!
      context.scale(ratio, ratio)
      const usual = defaultStyle(0)
      // The usual style with one ink for marker, line and fill. Line symbols get twice the line
      // width of the others.
      const style = {
        ...usual,
        marker: { ...usual.marker, size: 100, color: ink },
        line: { ...usual.line, width: symbol.type === 'line' ? 0.5 : 0.25, color: ink },
        fill: { ...usual.fill, color: ink, opacity: 1 },
      }
      drawSample(context, symbol.type, style, room, symbol)
    },
    [symbol, size, ink],
  )
  return <canvas ref={draw} style={{ width: size, height: size }} aria-hidden />
}

/**
 * No colour gives undefined, which leaves the property unset.
 */
const css = (color: Channels | undefined) => color && `rgba(${color.r}, ${color.g}, ${color.b}, ${color.a})`
/**
 * Opacity is dropped. Each part takes two digits: 31, 111, 235 becomes #1f6feb, and 5 is padded to
 * 05.
 */
const hex = ({ r, g, b }: Channels) =>
  `#${[r, g, b].map((part) => Math.round(part).toString(16).padStart(2, '0')).join('')}`

const styles = StyleSheet.create({
  frame: { flex: 1, margin: 5 },
  cell: {
    alignItems: 'center',
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: 8,
  },
  chosen: { borderColor: '#4680DF' },
  title: { maxWidth: '100%', textAlign: 'center' },
})
