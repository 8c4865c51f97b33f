import { ArView, type ArViewProps } from './ArView'

interface Properties extends ArViewProps {
  /** The picture is there, so that a walk can begin. */
  onGetInstance?(): void
}

/** The camera's picture, in which a walk is recorded. */
export function OVCollectSceneFormView({ onGetInstance, onAr, ...more }: Properties) {
  return (
    <ArView
      {...more}
      walking
      onAr={(state) => {
        onAr?.(state)
        if (state.kind) onGetInstance?.()
      }}
    />
  )
}
