import { useEffect, useState } from 'react'
import { ScrollView, Text } from 'react-native'
import { Container } from '@/components'
import { look } from '@/components/look'
import { LoadingBar } from '@/components/Progress/LoadingBar'
import { words } from '@/language'
import { size } from '@/styles'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { PictureRow } from '../cloud/PictureRow'
import { type ArticleListType, type ArticleRecord, articleLists, readArticles } from './articles'

interface OrvaneKnownProps {
  type: ArticleListType
  /** Runs once the list is there. */
  callback?: () => void
}

/** News, or know-how. */
export function OrvaneKnown({ type, callback }: OrvaneKnownProps) {
  const [articles, setArticles] = useState<ArticleRecord[]>([])
  const [isLoading, setLoading] = useState(true)
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once, when the page opens
  useEffect(() => {
    readArticles(type)
      .then((found) => {
        setArticles(found)
        callback?.()
      })
      .catch((error) => {
        console.warn(`The articles can't be listed: ${error}`)
        Toast.show(words().Prompt.NETWORK_REQUEST_FAILED)
      })
      .finally(() => setLoading(false))
  }, [])

  const { Prompt } = words()
  return (
    <Container headerProps={{ title: type === 'OrvaneGroup' ? Prompt.ORVANE_GROUP : Prompt.ORVANE_KNOW }}>
      {isLoading && <LoadingBar />}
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
