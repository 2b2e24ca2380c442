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
type Part = keyof Envasado

const NAMES: Record<Part, () => string> = {
  Articulo: () => t('common.product'),
  Pale: () => t('common.pallet'),
  Envase: () => t('common.package'),
  Marca: () => t('common.brand'),
  EnvasesPorPale: () => t('common.packagesPerPallet'),
}
const PARTS = Object.keys(NAMES) as Part[]

const valueOf = (envasado: Partial<Envasado> | null, part: Part) =>
  part === 'EnvasesPorPale' ? envasado?.[part] : envasado?.[part]?.Id
const textOf = (envasado: Partial<Envasado> | null, part: Part) =>
  part === 'EnvasesPorPale' ? envasado?.[part] : envasado?.[part]?.Nombre

interface Sources {
  /** As the form opened. */
  before: Partial<Envasado> | null
  /** As the ERP had it when it was last read. */
  shown: EnvasadoEnUso
  read: () => Promise<EnvasadoEnUso | null | undefined>
}

/** Lays what was changed here, and nothing else, over what the ERP has now. Undefined when nothing may be sent. */
export async function mergeEnvasado(steps: ErpSteps, entered: Envasado, { before, ...basis }: Sources) {
  const changed = PARTS.filter(part => valueOf(entered, part) !== valueOf(before, part))
  /** What already is as entered here is no change: an earlier try may have lost its reply. */
  const judged = (envasado: Envasado | null, part: Part) =>
    textOf(valueOf(envasado, part) === valueOf(entered, part) ? basis.shown.envasado : envasado, part)
  const now = await steps.onNow({
    ...basis,
    judgedBy: ({ envasado, numeroSerie }) => ({
      [t('production.lastGeneratedPallets.labels.inProgress')]: numeroSerie,
      ...Object.fromEntries(changed.map(part => [NAMES[part](), judged(envasado, part)])),
    }),
  })
  if (!now) return
  const changes: Partial<Envasado> = Object.fromEntries(changed.map(part => [part, entered[part]]))
  return { ...entered, ...now.envasado, ...changes }
}
