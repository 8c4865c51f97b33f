import { useEffect, useState } from 'react'
import { Container, EmptyView } from '@/components'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { words } from '@/components/words'
import { http } from '@/platform/http'
import { usePageParams } from '@/utils/navigation/page'

/** One map of a service, as the page that the service makes of it. That page can't reach into the application. */
export function ScanOnlineMap() {
  const { mapTitle = '', mapUrl = '' } = usePageParams<{ mapTitle: string; mapUrl: string }>()
  const address = pageAddress(`${mapUrl}.ol3`)
  const [state, setState] = useState<'asked' | 'loading' | 'shown' | 'failed'>('asked')
  useEffect(() => {
    const ask = async () => address !== undefined && (await http.send(address, { withSession: true })).ok
    // A frame doesn't tell whether its page could be had.
    ask().then(
      (isThere) => setState(isThere ? 'loading' : 'failed'),
      () => setState('failed'),
    )
  }, [address])

  return (
    <Container headerProps={{ title: mapTitle }}>
      {state === 'failed' && <EmptyView title={words().Application.PAGE_NOT_LOADED} />}
      {(state === 'loading' || state === 'shown') && (
        <iframe
          title={mapTitle}
          src={address}
          sandbox="allow-scripts"
          onLoad={() => setState('shown')}
          className="web-page"
        />
      )}
      {(state === 'asked' || state === 'loading') && <LoadingBar />}
    </Container>
  )
}

/** Nothing for what is no web page. */
function pageAddress(text: string): string | undefined {
  const address = URL.parse(text, location.href)
  return address && /^https?:$/.test(address.protocol) ? address.href : undefined
}
