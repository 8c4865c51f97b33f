/** The field of a network that says what each road counts for. It begins as the length, and is its users' to change. */
export const weightField = 'ovLength'
