/*
 * Supplies Chinese texts for taking, choosing and viewing photos and videos.
 */
import type { LanguagePack } from '../LanguagePack'

export const Map_Tools: LanguagePack['Map_Tools'] = {
  VIDEO: '视频',
  PHOTO: '照片',
  TAKE_PHOTO: '拍摄',
  FROM_ALBUM: '从相册选择',
  VIEW: '查看',
}
