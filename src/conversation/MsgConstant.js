/**
 * Codes of messages. Their values overlap: what a number means depends on where it stands, as the type of an envelope, of
 * its content, or of what is told to those who work on one map. A team's service reads them here, too, as they are.
 */
export const MsgConstant = /** @type {const} */ ({
  MSG_SINGLE: 1,
  MSG_GROUP: 2,
  MSG_COWORK: 3,
  MSG_ADD_FRIEND: 901,
  MSG_DEL_FRIEND: 902,
  MSG_ACCEPT_FRIEND: 903,
  MSG_MODIFY_GROUP_NAME: 911,
  MSG_CREATE_GROUP: 912,
  MSG_REMOVE_MEMBER: 913,
  MSG_DISBAND_GROUP: 914,
  MSG_REJECT: 920,
  MSG_LOGOUT: 999,

  MSG_TEXT: 1,
  MSG_PICTURE: 2,
  MSG_FILE: 3,
  MSG_MAP: 6,
  MSG_GEOMETRY: 7,
  MSG_DATASET: 8,
  MSG_LAYER: 9,
  MSG_LOCATION: 10,
  MSG_INVITE_COWORK: 21,

  MSG_JOIN_COWORK: 1,
  MSG_LEAVE_COWORK: 2,
  MSG_COWORK_LIST: 3,
  MSG_COWORK_GPS: 11,
  MSG_COWORK_ADD: 12,
  MSG_COWORK_DELETE: 13,
  MSG_COWORK_UPDATE: 14,
})
