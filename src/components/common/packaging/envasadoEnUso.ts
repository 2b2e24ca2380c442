import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'

/** How a production element packs. */
export interface EnvasadoEnUso {
  envasado: TipoEnvasadoElementoProduccion | null
  /** Of the pallet that is packed so, if it is one. */
  numeroSerie?: string
}

type Envasado = Omit<TipoEnvasadoElementoProduccion, 'Id'>

const PARTS = ['Articulo', 'Pale', 'Envase', 'Marca', 'EnvasesPorPale'] as const

const valueOf = (envasado: Partial<Envasado> | null, part: (typeof PARTS)[number]) =>
  part === 'EnvasesPorPale' ? envasado?.[part] : envasado?.[part]?.Id

type ReadEnUso = () => Promise<EnvasadoEnUso | null | undefined>

/** Undefined when another pallet has taken the place of this one. */
export const readOfSamePale = (steps: ErpSteps, numeroSerie: string | undefined, read: ReadEnUso) =>
  steps.onNow<EnvasadoEnUso>({
    read,
    shown: { envasado: null, numeroSerie },
    judgedBy: now => ({ [t('production.lastGeneratedPallets.labels.inProgress')]: now.numeroSerie }),
  })

/** Lays what was changed since the form opened, and nothing else, over what the ERP has now. */
export function withChanges(entered: Envasado, before: Partial<Envasado> | null, now: EnvasadoEnUso) {
  const changed = PARTS.filter(part => valueOf(entered, part) !== valueOf(before, part))
  return { ...entered, ...now.envasado, ...Object.fromEntries(changed.map(part => [part, entered[part]])) }
}
