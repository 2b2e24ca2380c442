/*
 * Turns the origin and the workers of a box into translated text for display.
 */
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import type { Partida } from '@tillora/common/traceability/partida'
import { t } from '@/js/i18n'

/**
 * Serie `A` with number 7 gives `A/7`; without a serie the slash stays, as in `/7`.
 */
export const origenOf = (partidas: Partida[]) =>
  t('production.boxReadings.origin', {
    list: partidas.map(({ Serie, Numero }) => `${Serie ?? ''}/${Numero}`).join(', '),
  })

export const origenOfCaja = ({ DatosPartidaOrigen }: Pick<ArticuloElaborado, 'DatosPartidaOrigen'>) =>
  origenOf(DatosPartidaOrigen?.flatMap(({ ArticuloPartida }) => ArticuloPartida?.Partida ?? []) ?? [])

/**
 * `12 Ana Gil.` becomes `Ana Gil`, and a name without letters becomes empty. Marks count at the
 * end, or a separately encoded accent would be cut off.
 */
const fromFirstToLastLetter = (name: string) => /\p{L}(?:.*[\p{L}\p{M}])?/u.exec(name)?.[0] ?? ''

export function trabajadoresOf({ Trabajadores }: Pick<ArticuloElaborado, 'Trabajadores'>) {
  const entries = Trabajadores?.map(
    trabajador =>
      `${fromFirstToLastLetter(trabajador?.Sujeto?.NombreCompleto ?? '')}(${trabajador?.Codigo ?? ''})`,
  )
  return entries?.length ? t('production.boxReadings.workers', { list: entries.join(', ') }) : ''
}
