/*
 * Finds the one block that decides for a customer or an article, by trying the kinds in the order
 * of `BY_WEIGHT`.
 */
import { TipoBloqueo } from '@tillora/common/enums'

interface Blocked {
  Bloqueos?: { TipoBloqueo?: number; Motivo?: string | null }[] | null
}

const BY_WEIGHT: { tipo: number; nameKey: string; refuses: boolean }[] = [
  { tipo: TipoBloqueo.FueraDeUso, nameKey: 'common.outOfUse', refuses: true },
  { tipo: TipoBloqueo.Bloqueo, nameKey: 'common.block', refuses: true },
  { tipo: TipoBloqueo.Aviso, nameKey: 'common.warning', refuses: false },
]

/** The last block of the gravest type that a customer or an article has. */
export const decidingBloqueo = ({ Bloqueos }: Blocked, kinds = BY_WEIGHT) =>
  kinds
    .flatMap(({ tipo, ...kind }) => {
      // Position counts only within a kind: a warning listed after two blocks loses to them, and
      // the second block gives the reason.
      const bloqueo = Bloqueos?.findLast(({ TipoBloqueo }) => TipoBloqueo === tipo)
      return bloqueo ? { ...kind, motivo: bloqueo.Motivo ?? '' } : []
    })
    .at(0)
