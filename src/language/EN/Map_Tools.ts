/**
 * Supplies English photo and video texts and the keys for translations.
 */
export const Map_Tools = {
  VIDEO: 'Video',
  PHOTO: 'Photo',
  TAKE_PHOTO: 'Take photo',
  FROM_ALBUM: 'Choose from album',
  VIEW: 'View',
}
