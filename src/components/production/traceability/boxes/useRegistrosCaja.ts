import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import type { Ref } from 'vue'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callEliminarRegistroActividadArticuloElaborado,
  callGuardarArticuloElaboradoRegistroActividad,
} from '@/js/services/traceability/cajas'
import { callRegistrosActividadXArticuloElaborado } from '@/js/services/traceability/procedimientos/cajas'
import { opcionesDeLectura, rechazarLectura } from './avisos'
import { registroDeEtiqueta } from './codigos'
import * as lista from './listaCajas'

/** The activity records of the boxes in a list. The caller runs these one at a time. */
export function useRegistrosCaja(cajas: Ref<ArticuloElaborado[]>, erp: ErpCall) {
  /** Gives the box with the records that the ERP has now, or with the known ones when it does not answer. */
  async function cargar(caja: ArticuloElaborado) {
    if (!caja.Id) return caja
    const filas = await erp.read(() => callRegistrosActividadXArticuloElaborado(caja.Id), {
      background: true,
    })
    if (filas) cajas.value = lista.conRegistrosDelErp(cajas.value, caja.CodigoBarras, filas)
    return lista.buscarCaja(cajas.value, caja.CodigoBarras) ?? caja
  }

  async function guardar(caja: ArticuloElaborado, etiqueta: string) {
    const respuesta = await erp.writeAction(
      () => callGuardarArticuloElaboradoRegistroActividad([registroDeEtiqueta(etiqueta, { Id: caja.Id })]),
      { ...opcionesDeLectura(etiqueta), reload: () => cargar(caja) },
    )
    for (const { mensaje } of respuesta?.Tag?.ERROR ?? []) rechazarLectura(mensaje, etiqueta)
    const guardado = respuesta?.Tag?.OK?.[0]?.tag
    if (guardado) cajas.value = lista.conRegistro(cajas.value, caja.CodigoBarras, guardado)
  }

  /** False for a label that the box has already. */
  async function anotar(caja: ArticuloElaborado, etiqueta: string, { enLocal = !caja.Id } = {}) {
    if (lista.tieneEtiqueta(enLocal ? caja : await cargar(caja), etiqueta)) {
      rechazarLectura(t('production.assignBoxesPallet.workerLogExist'), etiqueta)
      return false
    }
    if (!enLocal) await guardar(caja, etiqueta)
    else cajas.value = lista.conRegistro(cajas.value, caja.CodigoBarras, lista.registroLocal(etiqueta, caja))
    return true
  }

  async function eliminar(caja: ArticuloElaborado, registro: RegistroActividad) {
    const { Id } = registro
    const eliminado =
      !Id ||
      (await erp.writeAction(() => callEliminarRegistroActividadArticuloElaborado(Id), {
        preloader: t('production.assignBoxesPallet.deleteRegister'),
        tellFailure: toastConnectionFailed,
      }))
    if (eliminado) cajas.value = lista.sinRegistro(cajas.value, caja.CodigoBarras, registro)
  }

  async function vaciar(caja: ArticuloElaborado) {
    for (const registro of lista.registrosDe(await cargar(caja))) await eliminar(caja, registro)
  }

  return { cargar, anotar, eliminar, vaciar }
}
