import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'

/** How a production element packs. */
export interface EnvasadoEnUso {
  envasado: TipoEnvasadoElementoProduccion | null
}

type Envasado = Omit<TipoEnvasadoElementoProduccion, 'Id'>

const PARTS = ['Articulo', 'Pale', 'Envase', 'Marca', 'EnvasesPorPale'] as const

const valueOf = (envasado: Partial<Envasado> | null, part: (typeof PARTS)[number]) =>
  part === 'EnvasesPorPale' ? envasado?.[part] : envasado?.[part]?.Id

/** Lays what was changed since the form opened, and nothing else, over what the ERP has now. */
export function withChanges(entered: Envasado, before: Partial<Envasado> | null, now: EnvasadoEnUso) {
  const changed = PARTS.filter(part => valueOf(entered, part) !== valueOf(before, part))
  return { ...entered, ...now.envasado, ...Object.fromEntries(changed.map(part => [part, entered[part]])) }
}
