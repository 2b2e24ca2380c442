import { TipoBloqueo } from '@tillora/common/enums'
import type { Bloqueo } from '@tillora/common/sujetos'

const BY_WEIGHT = [
  { tipo: TipoBloqueo.FueraDeUso, nameKey: 'common.outOfUse', refuses: true },
  { tipo: TipoBloqueo.Bloqueo, nameKey: 'common.block', refuses: true },
  { tipo: TipoBloqueo.Aviso, nameKey: 'common.warning', refuses: false },
]

/** The last block of the gravest type that a customer or an article has. */
export const decidingBloqueo = ({ Bloqueos }: { Bloqueos?: Bloqueo[] | null }) =>
  BY_WEIGHT.flatMap(({ tipo, ...kind }) => {
    const bloqueo = Bloqueos?.findLast(({ TipoBloqueo }) => TipoBloqueo === tipo)
    return bloqueo ? { ...kind, motivo: bloqueo.Motivo ?? '' } : []
  }).at(0)
