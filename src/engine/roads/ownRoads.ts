/** How the alias of the datasource begins that the application keeps for collected roads; the account's name follows. */
export const ownRoads = 'default_increment_datasource@'
