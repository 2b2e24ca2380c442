/*
 * Keeps the box list of one pallet in step with the ERP. Boxes are either noted locally with
 * `anotar` and sent together by `guardarPendientes`, or linked one by one with `asociar`. `cargar`
 * merges the ERP's boxes with the pending ones, and also serves as the reload of the ERP calls.
 * The list, the load state and the label operations share the same refs.
 */
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import { ref, shallowRef } from 'vue'
import { tellRefusedCode, type Reading } from '@/components/common/reading/useLastReading'
import { toastConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callAsociarArticuloElaboradoConPale,
  callEliminarAsociacionArticuloElaboradoConPale,
  callGuardarArticulosElaboradosRegistrosActividad,
  callObtenerArticulosElaboradosXNumeroSerie,
} from '@/js/services/traceability/cajas'
import * as lista from './listaCajas'
import { useRegistrosCaja } from './useRegistrosCaja'

/** The boxes of one pallet, and of no other for as long as this lives. The caller runs these one at a time. */
export function useCajasPale(idPale: number) {
  const erp: ErpCall = useErpCall({ subject: `pale:${idPale}`, reload: cargar })
  // Only assigning a new array notifies Vue, so each change replaces the list instead of altering
  // it in place.
  const cajas = shallowRef<ArticuloElaborado[]>([])
  const carga = ref<'primera' | 'hecha' | 'fallida'>('primera')
  const registros = useRegistrosCaja(cajas, erp)

  async function leer() {
    const delErp = await erp.readAction(() => callObtenerArticulosElaboradosXNumeroSerie(idPale), {
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    carga.value = delErp === undefined ? 'fallida' : 'hecha'
    // Null counts as an answered, empty pallet, while undefined passes on as a failed read.
    return delErp === null ? [] : delErp
  }

  async function cargar() {
    const delErp = await leer()
    // An empty array is truthy, so an empty pallet does clear the saved boxes; a failed read
    // leaves the list alone.
    if (delErp) cajas.value = lista.conCajasDelErp(cajas.value, delErp)
  }

  /** A box that is read again starts anew with its labels. */
  async function reiniciar(caja: ArticuloElaborado) {
    const aviso = t('production.assignBoxesPallet.elaboratedArticleAlreadyExistsToastText')
    tellRefusedCode(caja.CodigoBarras, aviso)
    await registros.vaciar(caja)
  }

  async function anotar(codigo: string) {
    const anterior = lista.buscarCaja(cajas.value, codigo)
    if (anterior) await reiniciar(anterior)
    // The earlier Id is kept: a box saved with Id 7 and read again is listed last, still with Id 7
    // but without labels.
    cajas.value = lista.conCaja(lista.sinCaja(cajas.value, codigo), lista.cajaLocal(codigo, anterior?.Id))
    return lista.buscarCaja(cajas.value, codigo)
  }

  /** Gives the box when it is on the pallet, even if only a reload has shown that. */
  async function asociar(codigo: string, reading: Reading, { conEtiquetas = false } = {}) {
    const respuesta = await erp.writeAction(
      () => callAsociarArticuloElaboradoConPale(idPale, false, [codigo]),
      {
        ...reading.callOptions,
        reload: cargar,
      },
    )
    const caja = respuesta?.Tag?.[0]
    // The reply names no box, but a reload may have put it in the list meanwhile.
    if (!caja) return lista.buscarCaja(cajas.value, codigo)
    // Must be worked out before the next line adds the box, or it would be true every time.
    const repetida = cajas.value.some(({ Id }) => Id === caja.Id)
    cajas.value = lista.conCaja(cajas.value, caja)
    if (repetida && conEtiquetas) await reiniciar(caja)
    return caja
  }

  async function quitar({ Id, CodigoBarras }: ArticuloElaborado) {
    // An unsaved box exists only in the list, so it is removed without a call and without the
    // reload below.
    const quitada =
      !Id ||
      (await erp.writeAction(() => callEliminarAsociacionArticuloElaboradoConPale(CodigoBarras), {
        preloader: t('production.assignBoxesPallet.deleteElaboratedArticle.preloaderText'),
        tellFailure: toastConnectionFailed,
      }))
    if (quitada) cajas.value = lista.sinCaja(cajas.value, CodigoBarras)
    // The reload runs whether or not the removal succeeded, so the list shows what the ERP has.
    if (Id) await cargar()
  }

  async function guardarPendientes() {
    // Fixes what is sent, because the reply is later compared with exactly these boxes.
    const enviadas = cajas.value.filter(lista.esPendiente)
    if (!enviadas.length) return false
    const respuesta = await erp.writeAction(
      () => callGuardarArticulosElaboradosRegistrosActividad(idPale, enviadas),
      { preloader: false, onRefused: toastRefusal, tellFailure: toastConnectionFailed, reload: cargar },
    )
    // Without a reply nothing is known to be saved, so the pending boxes are not reduced here.
    if (!respuesta) return false

    const errores = { ERROR_AE: respuesta.Tag?.ERROR_AE ?? [], ERROR_RA: respuesta.Tag?.ERROR_RA ?? [] }
    for (const { mensaje, tag } of errores.ERROR_AE) tellRefusedCode(tag.CodigoBarras, mensaje)
    for (const { mensaje, tag } of errores.ERROR_RA) tellRefusedCode(tag.IdUnicoCodigoBarras, mensaje)
    const delErp = await leer()
    const quedan = lista.rechazadas(enviadas, errores)
    // When the read fails, the boxes in the list that were not pending stand in for the ERP's. An
    // empty answer is kept as it is, since `??` replaces only null and undefined.
    const guardadas = delErp ?? cajas.value.filter(caja => !lista.esPendiente(caja))
    // Merging puts pending boxes at the end, so they are moved to the front afterwards. The result
    // is true even when some were refused.
    cajas.value = lista.pendientesPrimero(lista.conCajasDelErp(quedan, guardadas))
    return true
  }

  return { cajas, carga, registros, cargar, anotar, asociar, quitar, guardarPendientes }
}
