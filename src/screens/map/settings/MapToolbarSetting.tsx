/*
 * Shows a fixed outline of map settings as headings with plain lines of text beneath them. Nothing
 * here is read from the map, and nothing but the header reacts to a tap.
 */
import { ScrollView, StyleSheet, Text } from 'react-native'
import { Container } from '@/components'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'

/**
 * The items of a section are parted by single spaces, so an item can't contain one: "中心点 比例尺"
 * gives two lines. Items also serve as React keys, so none may occur twice within its section.
 * Sections appear in the order in which they are written.
 */
const outline = {
  基本设置:
    '地图名称 旋转角度 颜色模式 背景颜色 文本反走样 线型反走样 固定符号角度 固定文本角度 固定文本方向 显示压盖对象 显示专题图图例 显示状态栏 显示导航栏',
  范围设置: '中心点 比例尺 固定比例尺级别 当前窗口四至范围',
  坐标系设置: '投影设置 投影转换',
  工具设置: '轨迹设置 选择设置',
}

/** An outline of what a map can be set to. */
export const MapToolbarSetting = () => (
  <Container
    style={styles.page}
    headerProps={{
      title: '地图制作',
      headerStyle: styles.header,
      headerTitleStyle: styles.text,
      darkBackBtn: true,
    }}
  >
    <ScrollView>
      {Object.entries(outline).map(([section, items]) => [
        <Text key={section} role="heading" style={[styles.text, styles.section]}>
          {section}
        </Text>,
        ...items.split(' ').map((item) => (
          <Text key={item} style={[styles.text, styles.item, { fontSize: size.fontSize.fontSizeMd }]}>
            {item}
          </Text>
        )),
      ])}
    </ScrollView>
  </Container>
)

const styles = StyleSheet.create({
  page: { backgroundColor: color.black },
  header: { backgroundColor: color.black },
  text: { color: color.white },
  section: { padding: 16, fontSize: letters(18), fontWeight: '700' },
  item: { paddingVertical: 14, paddingHorizontal: 24, backgroundColor: color.black1 },
})
