import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { Confeccion, TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { t } from '@/js/i18n'
import { callObtenerDatosComplementariosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'
import type { PackagingField } from './packagingKinds'

/** The supplementary datum in which a container holds how many of it go on a pallet. */
const ENVASES_POR_PALE = 'EXP'

export type Packaging = ReturnType<typeof usePackaging>

/** The parts that may not be missing, in the order in which they are asked for, with the text that asks. */
type NeededParts = Record<'Articulo' | 'Pale' | 'Envase', () => string>

const NEEDED_PARTS: NeededParts = {
  Articulo: () => t('production.newPallet.validation.selectProductToastText'),
  Pale: () => t('production.newPallet.validation.selectPalletTypeToastText'),
  Envase: () => t('production.newPallet.validation.selectPackagingTypeToastText'),
}

/** What a form's `PackagingFields` hold. */
export function usePackaging(needed = NEEDED_PARTS) {
  const erp = useErpCall()
  const valores = shallowReactive({
    Familia: null as FamiliaArticulo | null,
    /** Counts as the family until the user works that field. */
    FamiliaPropuesta: null as FamiliaArticulo | null,
    Articulo: null as Articulo | null,
    Pale: null as Articulo | null,
    Envase: null as Articulo | null,
    Marca: null as Marca | null,
    EnvasesPorPale: 0,
  })

  const parts = Object.keys(needed) as (keyof NeededParts)[]
  const errors = useFieldErrors(
    Object.fromEntries(parts.map(part => [part, () => !valores[part] && needed[part]()])),
  )

  const familia = () => valores.Familia ?? valores.FamiliaPropuesta

  function elegir(campo: PackagingField, registro: Articulo | null) {
    valores[campo] = registro
    if (campo === 'Familia') valores.FamiliaPropuesta = null
  }

  function proponerFamilia(propuesta: FamiliaArticulo) {
    if (valores.Familia?.Id !== propuesta.Id) valores.Familia = null
    valores.FamiliaPropuesta = propuesta
  }

  /** A container's own quantity, if it is still on its way, no longer counts. */
  function fijarCantidad(cantidad: number | null | undefined) {
    erp.forget(ENVASES_POR_PALE)
    valores.EnvasesPorPale = cantidad ?? 0
  }

  async function elegirEnvaseConSuCantidad(envase: Articulo) {
    valores.Envase = envase
    const datos = await erp.readAction(
      () => callObtenerDatosComplementariosEntidadSeleccionada(envase.Id, 'Articulo', false),
      { latest: ENVASES_POR_PALE, background: true },
    )
    for (const { Codigo, Valor } of datos ?? []) {
      const cantidad = parseInt(String(Valor), 10)
      if (Codigo === ENVASES_POR_PALE && !Number.isNaN(cantidad)) valores.EnvasesPorPale = cantidad
    }
  }

  /** What the packaging type lacks is emptied. */
  function mostrar(tipo: Partial<TipoEnvasadoElementoProduccion> | null) {
    elegir('Familia', tipo?.Articulo?.Familia ?? null)
    for (const campo of ['Articulo', 'Pale', 'Envase', 'Marca'] as const) elegir(campo, tipo?.[campo] ?? null)
    fijarCantidad(tipo?.EnvasesPorPale)
  }

  /** What the confection lacks stays as it is. */
  function setConfection({ Producto, Palet, Envase, Marca, EnvasesPorPalet }: Confeccion) {
    if (Producto) elegir('Familia', Producto.Familia ?? null)
    valores.Articulo = Producto ?? valores.Articulo
    valores.Pale = Palet ?? valores.Pale
    valores.Envase = Envase ?? valores.Envase
    valores.Marca = Marca ?? valores.Marca
    fijarCantidad(EnvasesPorPalet)
  }

  /** The packaging as it is now; undefined when a part is missing, which the user is told. */
  function validar(): Omit<TipoEnvasadoElementoProduccion, 'Id'> | undefined {
    const { Articulo, Pale, Envase, Marca, EnvasesPorPale } = valores
    if (errors.check() && Articulo && Pale && Envase) return { Articulo, Pale, Envase, Marca, EnvasesPorPale }
  }

  return {
    valores,
    errors,
    familia,
    elegir,
    proponerFamilia,
    fijarCantidad,
    elegirEnvaseConSuCantidad,
    mostrar,
    setConfection,
    validar,
  }
}
