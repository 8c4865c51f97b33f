import { useEffect, useState } from 'react'
import { Container, EmptyView } from '@/components'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { words } from '@/language'
import { http } from '@/platform/http'
import { isForeign } from '@/platform/wayTo'

/** One map of a service, as the page that the service makes of it. That page can't reach into the application. */
export function ScanOnlineMap({ mapTitle = '', mapUrl = '' }: { mapTitle?: string; mapUrl?: string }) {
  const [page] = useState(() => pageAt(`${mapUrl}.ol3`))
  const [state, setState] = useState<'asked' | 'loading' | 'shown' | 'failed'>('asked')
  useEffect(() => {
    isThere(page).then(
      (isFound) => setState(isFound ? 'loading' : 'failed'),
      () => setState('failed'),
    )
  }, [page])

  return (
    <Container headerProps={{ title: mapTitle }}>
      {state === 'failed' && <EmptyView title={words().Application.PAGE_NOT_LOADED} />}
      {page && (state === 'loading' || state === 'shown') && (
        <iframe
          title={mapTitle}
          src={page.href}
          sandbox={isForeign(page) ? ofItsOwn : 'allow-scripts'}
          onLoad={() => setState('shown')}
          className="web-page"
        />
      )}
      {(state === 'asked' || state === 'loading') && <LoadingBar />}
    </Container>
  )
}

/** A page of another server keeps its own storage. One of ours would share that of the application. */
const ofItsOwn = 'allow-scripts allow-same-origin'

/** Nothing for what is no web page, or what a safe page may not show. */
function pageAt(text: string): URL | undefined {
  const page = URL.canParse(text, location.href) && new URL(text, location.href)
  const safe = location.protocol === 'https:' ? ['https:'] : ['https:', 'http:']
  return page && safe.includes(page.protocol) ? page : undefined
}

/** A frame doesn't tell whether its page could be had. Of other servers nobody else can tell either. */
const isThere = async (page: URL | undefined): Promise<boolean> =>
  page !== undefined && (isForeign(page) || (await http.send(page.href, { withSession: true })).ok)
