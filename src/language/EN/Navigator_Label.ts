/**
 * Labels navigation in English; tests expect this HOME for unknown codes.
 */
export const Navigator_Label = {
  HOME: 'Home',
  FRIENDS: 'Contacts',
  EXPLORE: 'Explore',
  PROFILE: 'Profile',
  LEFT_TOP_LOG: 'Log in',
  LEFT_TOP_REG: 'Registration',
  RIGHT_TOP_SETTING: 'Setting',
  RIGHT_TOP_EXIT: 'Exit',
}
