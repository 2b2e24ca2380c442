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
import { registroFromEtiqueta } from './cajaCodes'
import * as list from './cajasList'

/** The activity records of the boxes in a list. The caller runs these one at a time. */
export function useCajaRegistros(cajas: Ref<ArticuloElaborado[]>, erp: ErpCall) {
  const asListed = (caja: ArticuloElaborado) => list.findCaja(cajas.value, caja.CodigoBarras) ?? caja

  /** False when the ERP does not answer: the box then keeps the records that are known. */
  async function load(caja: ArticuloElaborado) {
    if (!caja.Id) return true
    const rows = await erp.read(() => callRegistrosActividadXArticuloElaborado(caja.Id), {
      background: true,
    })
    if (rows) cajas.value = list.withErpRegistros(cajas.value, caja.CodigoBarras, rows)
    return !!rows
  }

  async function save(caja: ArticuloElaborado, reading: Reading) {
    const reply = await erp.writeAction(
      () =>
        callGuardarArticuloElaboradoRegistroActividad([
          registroFromEtiqueta(reading.codigo, { Id: caja.Id }),
        ]),
      { ...reading.callOptions, reload: () => load(caja) },
    )
    for (const { mensaje } of reply?.Tag?.ERROR ?? []) reading.refuse(mensaje)
    const saved = reply?.Tag?.OK?.[0]?.tag
    if (saved) cajas.value = list.withRegistro(cajas.value, caja.CodigoBarras, saved)
  }

  /** False for a label that the box has already. */
  async function note(caja: ArticuloElaborado, reading: Reading, { locally = !caja.Id } = {}) {
    const etiqueta = reading.codigo
    if (!locally) await load(caja)
    if (list.hasEtiqueta(asListed(caja), etiqueta)) {
      reading.refuse(t('production.assignBoxesPallet.workerLogExist'))
      return false
    }
    if (!locally) await save(caja, reading)
    else cajas.value = list.withRegistro(cajas.value, caja.CodigoBarras, list.localRegistro(etiqueta, caja))
    if (list.hasEtiqueta(asListed(caja), etiqueta)) reading.accept()
    else reading.refuse()
    return true
  }

  async function remove(caja: ArticuloElaborado, registro: RegistroActividad) {
    const { Id } = registro
    const removed =
      !Id ||
      (await erp.writeAction(() => callEliminarRegistroActividadArticuloElaborado(Id), {
        preloader: t('production.assignBoxesPallet.deleteRegister'),
        tellFailure: toastConnectionFailed,
      }))
    if (removed) cajas.value = list.withoutRegistro(cajas.value, caja.CodigoBarras, registro)
  }

  /** Whether the box is known to have none left. */
  async function clear(caja: ArticuloElaborado) {
    if (!(await load(caja))) return false
    for (const registro of list.registrosOf(asListed(caja))) await remove(caja, registro)
    return !list.registrosOf(asListed(caja)).length
  }

  return { load, note, remove, clear }
}
