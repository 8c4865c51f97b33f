/*
 * Draws the pieces of the home screen one below the other, passing two theme icons where buttons
 * or swiper pictures are wanted; HomeUsualMap is the one wrapped in a StoreProvider, so the other
 * pieces here have to do without that context.
 */
import { getThemeAssets } from '@/assets'
import { persistor, StoreProvider, store } from '@/store'
import { BtnbarHome, BtnbarLoad, HomeSwiper, HomeUsualMap, HomeUsualTitle, OffLineList } from '../home'
import { Sample } from './Sample'

export function HomeParts() {
  const { nav, mine } = getThemeAssets()
  return (
    <>
      <Sample name="BtnbarHome">
        <BtnbarHome buttons={[{ title: '地图', image: nav.icon_map_edit }]} />
      </Sample>
      <Sample name="HomeSwiper">
        <HomeSwiper images={[nav.icon_map_edit, mine.my_basemap]} />
      </Sample>
      <Sample name="HomeUsualTitle">
        <HomeUsualTitle />
      </Sample>
      <Sample name="HomeUsualMap">
        <StoreProvider store={store} persistor={persistor}>
          <HomeUsualMap />
        </StoreProvider>
      </Sample>
      <Sample name="BtnbarLoad">
        <BtnbarLoad />
      </Sample>
      <Sample name="OffLineList">
        <OffLineList />
      </Sample>
    </>
  )
}
