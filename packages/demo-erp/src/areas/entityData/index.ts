/*
 * Joins the seeded attachments, complementary data and customisations into one set of records,
 * built anew on each call, and merges the two route lists into one area.
 */
import type { Area } from '../../area'
import { rutasDatosEntidad } from './datosEntidad'
import { rutasPersonalizaciones } from './personalizaciones'
import { createAdjuntos } from './seeds/adjuntos'
import { createComplementarios } from './seeds/complementarios'
import { createPersonalizaciones } from './seeds/personalizaciones'

export const records = () => ({
  adjuntos: createAdjuntos(),
  ...createComplementarios(),
  ...createPersonalizaciones(),
})

export const area: Area = { routes: [...rutasDatosEntidad, ...rutasPersonalizaciones] }
