/*
 * Joins the categories of settings into one flat table from key to default and reset rule, and
 * derives the types of keys and values from it. The grouped form stays available beside it. A new
 * category only has to be listed there for the types and the table to follow.
 */
import type { Merged } from '@tillora/common/objects'
import { alerts } from './configs/alerts'
import { app } from './configs/app'
import { auctions } from './configs/auctions'
import { boxReadings } from './configs/boxReadings'
import { dumping } from './configs/dumping'
import { expeditions } from './configs/expeditions'
import { informationBar } from './configs/informationBar'
import { internalConfigurations } from './configs/internalConfigurations'
import { inventoryRegularization } from './configs/inventoryRegularization'
import { palletizing } from './configs/palletizing'
import { palletizingPoints } from './configs/palletizingPoints'
import { picking } from './configs/picking'
import { returnables } from './configs/returnables'
import { sideNavbar } from './configs/sideNavbar'
import { traceability } from './configs/traceability'

export const configsSettings = {
  alerts,
  app,
  auctions,
  boxReadings,
  dumping,
  expeditions,
  informationBar,
  internalConfigurations,
  inventoryRegularization,
  palletizing,
  palletizingPoints,
  picking,
  returnables,
  sideNavbar,
  traceability,
}

/**
 * keyof on a plain union gives only the keys common to all its members, so the categories are
 * merged into one type first.
 */
type Properties = Merged<(typeof configsSettings)[keyof typeof configsSettings]['properties']>

export type SettingsKeys = keyof Properties
export type Settings = { [Key in SettingsKeys]: Properties[Key]['defaultValue'] }

/**
 * Object.assign gives any here, so the compiler does not check this annotation against the result.
 * For a key used twice, the later category would win.
 */
export const properties: Properties = Object.assign(
  {},
  ...Object.values(configsSettings).map(({ properties }) => properties),
)
