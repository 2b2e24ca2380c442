/*
 * Crops add nothing to the shared queries: their lists come whole, through the default `toArray`.
 */
import { Database } from './Database'
import { entityRepository } from './entityRepository'

export const cropRepository = entityRepository(Database.crops)
