/*
 * Loads, adds and removes the activity labels of boxes, writing each result into the `cajas` ref
 * that the caller passes in. Saved boxes go through the ERP, while labels of unsaved boxes are
 * only noted in the list. Adding first loads what the ERP has, then checks for a duplicate, then
 * saves, and finally judges the reading by what the list holds.
 */
import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import type { Ref } from 'vue'
import type { Reading } from '@/components/common/reading/useLastReading'
import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callEliminarRegistroActividadArticuloElaborado,
  callGuardarArticuloElaboradoRegistroActividad,
} from '@/js/services/traceability/cajas'
import { callRegistrosActividadXArticuloElaborado } from '@/js/services/traceability/procedimientos/cajas'
import { registroFromEtiqueta } from './cajaCodes'
import * as list from './cajasList'

export const whatRemoval = ({ IdUnicoCodigoBarras: label }: RegistroActividad, box: string) =>
  t('production.assignBoxesPallet.what.removeLabel', { label, box })

/** The activity records of the boxes in a list. The caller runs those of one box one at a time. */
export function useCajaRegistros(cajas: Ref<ArticuloElaborado[]>) {
  // The box passed in can be outdated after an await, so the list's current one is preferred, with
  // the argument as fallback.
  const asListed = (caja: ArticuloElaborado) => list.findCaja(cajas.value, caja) ?? caja

  /** The ERP's; undefined when it does not answer. */
  const read = async (steps: ErpSteps, { Id }: ArticuloElaborado) =>
    Id ? steps.read(() => callRegistrosActividadXArticuloElaborado(Id), { background: true }) : []

  async function load(steps: ErpSteps, caja: ArticuloElaborado) {
    const rows = await read(steps, caja)
    // Without an answer the list stays as it was; an empty answer is still applied.
    if (rows) cajas.value = list.withErpRegistros(cajas.value, caja, rows)
  }

  async function save(steps: ErpSteps, caja: ArticuloElaborado, reading: Reading) {
    const reply = await steps.writeAction(
      () =>
        callGuardarArticuloElaboradoRegistroActividad([
          registroFromEtiqueta(reading.codigo, { Id: caja.Id }),
        ]),
      {
        ...reading.callOptions,
        // Tells from a fresh load whether the label is in the ERP after all. A label that is not
        // found gives undefined rather than false.
        async look() {
          await load(steps, caja)
          return list.hasEtiqueta(asListed(caja), reading.codigo) || undefined
        },
      },
    )
    // Refusals and the saved record are both taken from the reply; without a reply neither step
    // does anything.
    for (const { mensaje } of reply?.Tag?.ERROR ?? []) reading.refuse(mensaje)
    const saved = reply?.Tag?.OK?.[0]?.tag
    if (saved) cajas.value = list.withRegistro(cajas.value, caja, saved)
  }

  /** False for a label that the box has already. */
  async function note(
    steps: ErpSteps,
    caja: ArticuloElaborado,
    reading: Reading,
    { locally = !caja.Id } = {},
  ) {
    const etiqueta = reading.codigo
    // Loading comes before the duplicate check, so that a label the ERP already has, but the list
    // did not show, is refused.
    if (!locally) await load(steps, caja)
    if (list.hasEtiqueta(asListed(caja), etiqueta)) {
      reading.refuse(t('production.assignBoxesPallet.workerLogExist'))
      return false
    }
    if (!locally) await save(steps, caja, reading)
    else cajas.value = list.withRegistro(cajas.value, caja, list.localRegistro(etiqueta, caja))
    // The outcome rests on the list, not on the reply, so a label that a reload has brought in
    // counts as accepted.
    if (list.hasEtiqueta(asListed(caja), etiqueta)) reading.accept()
    else reading.refuse()
    // True means only that the label was not a duplicate; it is returned even when saving failed.
    return true
  }

  async function remove(steps: ErpSteps, caja: ArticuloElaborado, registro: RegistroActividad) {
    const { Id } = registro
    // A label without an Id was never saved, so it leaves the list without a call to the ERP.
    const removed =
      !Id ||
      (await steps.writeAction(() => callEliminarRegistroActividadArticuloElaborado(Id), {
        what: whatRemoval(registro, caja.CodigoBarras),
        preloader: t('production.assignBoxesPallet.deleteRegister'),
        tellFailure: toastConnectionFailed,
      }))
    if (removed) cajas.value = list.withoutRegistro(cajas.value, caja, registro)
    return !!removed
  }

  /** Whether the box is known to have none left in the ERP but those to keep. */
  async function clear(
    steps: ErpSteps,
    caja: ArticuloElaborado,
    { except = [] as RegistroActividad[] } = {},
  ) {
    // A box without an Id gives an empty list, so clearing it succeeds at once. No answer gives
    // false, and nothing is removed.
    const rows = await read(steps, caja)
    if (!rows) return false
    // Labels to keep are matched by code, not by Id, so an unsaved record can protect the saved
    // one with the same code.
    const kept = except.map(({ IdUnicoCodigoBarras }) => IdUnicoCodigoBarras)
    // Removals run one after another and stop at the first failure: if the second of three fails,
    // the first stays removed and the third is not tried.
    for (const registro of rows)
      if (!kept.includes(registro.IdUnicoCodigoBarras) && !(await remove(steps, caja, registro))) return false
    return true
  }

  return { load, note, remove, clear }
}
