import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { Confeccion, TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { t } from '@/js/i18n'
import { callObtenerDatosComplementariosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'
import type { EnvasadoField } from './envasadoKinds'

/** The supplementary datum in which a container holds how many of it go on a pallet. */
const ENVASES_POR_PALE = 'EXP'

export type EnvasadoForm = ReturnType<typeof useEnvasadoForm>

/** The parts that may not be missing, in the order in which they are asked for, with the text that asks. */
type NeededParts = Record<'Articulo' | 'Pale' | 'Envase', () => string>

const NEEDED_PARTS: NeededParts = {
  Articulo: () => t('production.newPallet.validation.selectProductToastText'),
  Pale: () => t('production.newPallet.validation.selectPalletTypeToastText'),
  Envase: () => t('production.newPallet.validation.selectPackagingTypeToastText'),
}

/** What a form's `EnvasadoFields` hold. */
export function useEnvasadoForm(needed = NEEDED_PARTS) {
  const erp = useErpCall()
  const values = shallowReactive({
    Familia: null as FamiliaArticulo | null,
    /** Counts as the family until the user works that field. */
    ProposedFamilia: null as FamiliaArticulo | null,
    Articulo: null as Articulo | null,
    Pale: null as Articulo | null,
    Envase: null as Articulo | null,
    Marca: null as Marca | null,
    EnvasesPorPale: 0,
  })

  const parts = Object.keys(needed) as (keyof NeededParts)[]
  const errors = useFieldErrors(
    Object.fromEntries(parts.map(part => [part, () => !values[part] && needed[part]()])),
  )

  const familia = () => values.Familia ?? values.ProposedFamilia

  function choose(field: EnvasadoField, registro: Articulo | null) {
    values[field] = registro
    if (field === 'Familia') values.ProposedFamilia = null
  }

  function proposeFamilia(proposed: FamiliaArticulo) {
    if (values.Familia?.Id !== proposed.Id) values.Familia = null
    values.ProposedFamilia = proposed
  }

  /** The container whose own quantity has not come yet. */
  let unread: Articulo | undefined

  /** A container's own quantity, if it is still on its way, no longer counts. */
  function setQuantity(cantidad: number | null | undefined) {
    erp.forget(ENVASES_POR_PALE)
    unread = undefined
    values.EnvasesPorPale = cantidad ?? 0
  }

  async function readQuantity({ Id }: Articulo, background?: true) {
    const datos = await erp.readAction(
      () => callObtenerDatosComplementariosEntidadSeleccionada(Id, 'Articulo', false),
      { latest: ENVASES_POR_PALE, background, mayBeNone: true },
    )
    if (datos === undefined) return
    unread = undefined
    for (const { Codigo, Valor } of datos ?? []) {
      const cantidad = parseInt(String(Valor), 10)
      if (Codigo === ENVASES_POR_PALE && !Number.isNaN(cantidad)) values.EnvasesPorPale = cantidad
    }
  }

  function chooseEnvaseWithQuantity(envase: Articulo) {
    values.Envase = unread = envase
    return readQuantity(envase, true)
  }

  /** False when the container's own quantity cannot be read, which the user is told: they may enter one. */
  async function hasQuantity() {
    if (unread) await readQuantity(unread)
    return !unread
  }

  /** What the packaging type lacks is emptied. */
  function show(tipo: Partial<TipoEnvasadoElementoProduccion> | null) {
    choose('Familia', tipo?.Articulo?.Familia ?? null)
    for (const field of ['Articulo', 'Pale', 'Envase', 'Marca'] as const) choose(field, tipo?.[field] ?? null)
    setQuantity(tipo?.EnvasesPorPale)
  }

  /** What the confection lacks stays as it is. */
  function setConfection({ Producto, Palet, Envase, Marca, EnvasesPorPalet }: Confeccion) {
    if (Producto) choose('Familia', Producto.Familia ?? null)
    values.Articulo = Producto ?? values.Articulo
    values.Pale = Palet ?? values.Pale
    values.Envase = Envase ?? values.Envase
    values.Marca = Marca ?? values.Marca
    setQuantity(EnvasesPorPalet)
  }

  /** The packaging as it is now; undefined when a part is missing, which the user is told. */
  function validate(): Omit<TipoEnvasadoElementoProduccion, 'Id'> | undefined {
    const { Articulo, Pale, Envase, Marca, EnvasesPorPale } = values
    if (errors.check() && Articulo && Pale && Envase) return { Articulo, Pale, Envase, Marca, EnvasesPorPale }
  }

  return {
    values,
    errors,
    familia,
    choose,
    proposeFamilia,
    setQuantity,
    chooseEnvaseWithQuantity,
    hasQuantity,
    show,
    setConfection,
    validate,
  }
}
