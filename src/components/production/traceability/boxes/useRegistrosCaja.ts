/*
 * Keeps the activity records of boxes in step between the ERP and the list that the caller passes
 * in as a ref. Each change puts a new list from the lista helpers in place of the old one, so a
 * box is looked up again by its CodigoBarras after a wait. Adding a label checks for a duplicate
 * first, then saves it or only notes it in the list.
 */
import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import type { Ref } from 'vue'
import type { Reading } from '@/components/common/reading/useLastReading'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callEliminarRegistroActividadArticuloElaborado,
  callGuardarArticuloElaboradoRegistroActividad,
} from '@/js/services/traceability/cajas'
import { callRegistrosActividadXArticuloElaborado } from '@/js/services/traceability/procedimientos/cajas'
import { registroDeEtiqueta } from './codigos'
import * as lista from './listaCajas'

/** The activity records of the boxes in a list. The caller runs these one at a time. */
export function useRegistrosCaja(cajas: Ref<ArticuloElaborado[]>, erp: ErpCall) {
  /** Gives the box with the records that the ERP has now, or with the known ones when it does not answer. */
  async function cargar(caja: ArticuloElaborado) {
    // Records are asked for by the box's Id; without one there is nothing to ask, and the box
    // comes back as it is.
    if (!caja.Id) return caja
    const filas = await erp.read(() => callRegistrosActividadXArticuloElaborado(caja.Id), {
      background: true,
    })
    if (filas) cajas.value = lista.conRegistrosDelErp(cajas.value, caja.CodigoBarras, filas)
    return lista.buscarCaja(cajas.value, caja.CodigoBarras) ?? caja
  }

  async function guardar(caja: ArticuloElaborado, reading: Reading) {
    const respuesta = await erp.writeAction(
      () =>
        callGuardarArticuloElaboradoRegistroActividad([registroDeEtiqueta(reading.codigo, { Id: caja.Id })]),
      { ...reading.callOptions, reload: () => cargar(caja) },
    )
    for (const { mensaje } of respuesta?.Tag?.ERROR ?? []) reading.refuse(mensaje)
    const guardado = respuesta?.Tag?.OK?.[0]?.tag
    if (guardado) cajas.value = lista.conRegistro(cajas.value, caja.CodigoBarras, guardado)
  }

  /** False for a label that the box has already. */
  async function anotar(caja: ArticuloElaborado, reading: Reading, { enLocal = !caja.Id } = {}) {
    const etiqueta = reading.codigo
    // Unless it is noted locally, the box is reloaded first, so a label that the ERP has but this
    // list lacks is a duplicate too.
    if (lista.tieneEtiqueta(enLocal ? caja : await cargar(caja), etiqueta)) {
      reading.refuse(t('production.assignBoxesPallet.workerLogExist'))
      return false
    }
    if (!enLocal) await guardar(caja, reading)
    else cajas.value = lista.conRegistro(cajas.value, caja.CodigoBarras, lista.registroLocal(etiqueta, caja))
    // The list decides, not the reply: a save without one still counts if a reload has brought the
    // label in.
    if (lista.tieneEtiqueta(lista.buscarCaja(cajas.value, caja.CodigoBarras) ?? caja, etiqueta))
      reading.accept()
    else reading.refuse()
    return true
  }

  async function eliminar(caja: ArticuloElaborado, registro: RegistroActividad) {
    const { Id } = registro
    // A record without an Id goes from the list without a call.
    const eliminado =
      !Id ||
      (await erp.writeAction(() => callEliminarRegistroActividadArticuloElaborado(Id), {
        preloader: t('production.assignBoxesPallet.deleteRegister'),
        tellFailure: toastConnectionFailed,
      }))
    if (eliminado) cajas.value = lista.sinRegistro(cajas.value, caja.CodigoBarras, registro)
  }

  async function vaciar(caja: ArticuloElaborado) {
    // One after the other; a record that could not be deleted stays, and the loop goes on.
    for (const registro of lista.registrosDe(await cargar(caja))) await eliminar(caja, registro)
  }

  return { cargar, anotar, eliminar, vaciar }
}
