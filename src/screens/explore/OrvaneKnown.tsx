/*
 * Reads one list of articles when the page opens and shows each as a row with its picture and
 * time; a tap hands the article's id and the list's kind of page to the 'Protocol' screen. The
 * read runs once for a mounted page, so a later change of the type would alter the title but fetch
 * nothing. The loading flag decides between the bar and the empty view, which would otherwise show
 * before an answer is there.
 */
import { useState } from 'react'
import { ScrollView, Text } from 'react-native'
import { Container, EmptyView } from '@/components'
import { look } from '@/components/look'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellFailure } from '@/utils/whyFailed'
import { PictureRow } from '../cloud/PictureRow'
import { type ArticleListType, articleLists, readArticles } from './articles'

interface OrvaneKnownProps {
  type: ArticleListType
  /** Runs once the list is there. */
  callback?: () => void
}

/** News, or know-how. */
export function OrvaneKnown({ type, callback }: OrvaneKnownProps) {
  const [isLoading, setLoading] = useState(true)
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once, when the page opens
  const [articles = []] = useRead(
    async () => {
      // Clears the flag on failure as well as on success, or a failed read would leave the bar
      // standing; the error still goes on to the handler below.
      const found = await readArticles(type).finally(() => setLoading(false))
      // A rejected read never gets this far, so the callback stands for a list that was really
      // read.
      callback?.()
      return found
    },
    [],
    (error) => tellFailure(words().Prompt.NETWORK_REQUEST_FAILED, error, ''),
  )

  const { Prompt } = words()
  return (
    <Container headerProps={{ title: type === 'OrvaneGroup' ? Prompt.ORVANE_GROUP : Prompt.ORVANE_KNOW }}>
      {isLoading && <LoadingBar />}
      {!isLoading && articles.length === 0 && <EmptyView />}
      <ScrollView>
        {articles.map(({ id, title, time, cover }) => (
          <PictureRow
            key={id}
            title={title}
            picture={cover}
            onPress={() =>
              NavigationService.navigate('Protocol', { type: articleLists[type].page, knownItem: { id } })
            }
            detail={
              <Text style={{ color: look.quiet, fontSize: size.fontSize.fontSizeSm, textAlign: 'left' }}>
                {`${words().Map_Main_Menu.COLLECT_TIME}: ${isolated(time)}`}
              </Text>
            }
          />
        ))}
      </ScrollView>
    </Container>
  )
}
