import type { ArticuloElaborado, CajasSinGuardar } from '@tillora/common/traceability/caja'
import { ref, shallowRef, watch } from 'vue'
import { tellRefusedCode, type Reading } from '@/components/common/reading/useLastReading'
import { toastConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import {
  callAsociarArticuloElaboradoConPale,
  callEliminarAsociacionArticuloElaboradoConPale,
  callGuardarArticulosElaboradosRegistrosActividad,
  callObtenerArticulosElaboradosXNumeroSerie,
} from '@/js/services/traceability/cajas'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { readPaleEnCurso, whyNotEnCurso } from '../readPaleEnCurso'
import { cajaSubject } from './cajaCodes'
import * as list from './cajasList'
import { useCajaRegistros } from './useCajaRegistros'

/** So long a pallet seen in progress counts as such: boxes come by the second, and none should wait for two replies. */
const STAYS_EN_CURSO_MS = 10_000

export interface CajasTarget {
  idPunto: number
  /** Undefined when the point had no pallet in progress. */
  idPale?: number
  /** Another tablet has finished it. */
  onOutdated: () => unknown
}

/** The boxes of one pallet, and of no other for as long as this lives. The caller runs these one at a time. */
export function usePaleCajas({ idPunto, idPale = 0, onOutdated }: CajasTarget) {
  const erp: ErpCall = useErpCall({ subject: `pale:${idPale}`, reload: load })
  const store = useTraceabilityStore()
  const isThisPale = ({ IdPale }: CajasSinGuardar) => IdPale === idPale
  /** Those that wait for their save outlive a lost token and a restart. */
  const cajas = shallowRef(store.cajasSinGuardar?.find(isThisPale)?.Cajas ?? [])
  const loadState = ref<'loading' | 'loaded' | 'failed'>('loading')
  const registros = useCajaRegistros(cajas, erp)
  let seenEnCurso = Date.now() // By the host.

  function keep(pending: ArticuloElaborado[]) {
    const others = store.cajasSinGuardar?.filter(entry => !isThisPale(entry)) ?? []
    store.cajasSinGuardar = pending.length ? [...others, { IdPale: idPale, Cajas: pending }] : others
  }
  const stopKeeping = watch(
    () => cajas.value.filter(list.isPending),
    (pending, before) => (pending.length || before.length) && keep(pending),
  )

  /** What is still under way must not bring them back. */
  function discardPending() {
    stopKeeping()
    keep([])
  }

  async function read() {
    const fromErp = await erp.readAction(() => callObtenerArticulosElaboradosXNumeroSerie(idPale), {
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    loadState.value = fromErp === undefined ? 'failed' : 'loaded'
    return fromErp === null ? [] : fromErp
  }

  async function load() {
    const fromErp = await read()
    if (fromErp) cajas.value = list.withErpCajas(cajas.value, fromErp)
  }

  /** A box that is read again starts anew. False while it keeps old labels: both crews would be paid. */
  async function startAnew(caja: ArticuloElaborado, reading: Reading) {
    const notice = t('production.assignBoxesPallet.elaboratedArticleAlreadyExistsToastText')
    tellRefusedCode(caja.CodigoBarras, notice)
    const isCleared = await registros.clear(caja)
    if (!isCleared) reading.refuse(t('production.assignBoxesPallet.oldLabelsRemain'))
    return isCleared
  }

  async function note(codigo: string, reading: Reading) {
    const previous = list.findCaja(cajas.value, codigo)
    if (previous && !(await startAnew(previous, reading))) return
    cajas.value = list.withCaja(list.withoutCaja(cajas.value, codigo), list.localCaja(codigo, previous?.Id))
    return list.findCaja(cajas.value, codigo)
  }

  async function isEnCurso(reading: Reading) {
    if (Date.now() - seenEnCurso < STAYS_EN_CURSO_MS) return true
    const enCurso = await readPaleEnCurso(erp, idPunto, reading.callOptions)
    if (enCurso === undefined) return false
    const reason = whyNotEnCurso(idPale, enCurso)
    if (reason) {
      reading.refuse(reason)
      onOutdated()
    } else seenEnCurso = Date.now()
    return !reason
  }

  /** Gives the box when it is on the pallet and can take labels, even if only a reload has shown that. */
  async function link(codigo: string, reading: Reading, { withEtiquetas = false } = {}) {
    if (!(await isEnCurso(reading))) return
    const before = cajas.value
    const reply = await erp.writeReply(() => callAsociarArticuloElaboradoConPale(idPale, false, [codigo]), {
      ...reading.callOptions,
      subject: cajaSubject(codigo),
    })
    if (reply && !reply.Valor) return void reading.refuse(reply.Mensaje)
    const caja = reply?.Tag?.[0] ?? list.findCaja(cajas.value, codigo)
    if (!caja) return
    cajas.value = list.withCaja(cajas.value, caja)
    const isRepeated = before.some(({ Id }) => Id === caja.Id) || list.registrosOf(caja).length > 0
    if (isRepeated && withEtiquetas && !(await startAnew(caja, reading))) return
    return caja
  }

  async function remove({ Id, CodigoBarras }: ArticuloElaborado) {
    const removed =
      !Id ||
      (await erp.writeAction(() => callEliminarAsociacionArticuloElaboradoConPale(CodigoBarras), {
        subject: cajaSubject(CodigoBarras),
        preloader: t('production.assignBoxesPallet.deleteElaboratedArticle.preloaderText'),
        tellFailure: toastConnectionFailed,
      }))
    if (removed) cajas.value = list.withoutCaja(cajas.value, CodigoBarras)
    if (Id) await load()
  }

  /** A save that came late has left its labels on the boxes that were read again since: both crews would be paid. */
  async function clearOldEtiquetas(pending: ArticuloElaborado[]) {
    for (const caja of pending)
      if (caja.sinSincronizar && !(await registros.clear(caja, { except: list.registrosOf(caja) })))
        return void tellRefusedCode(caja.CodigoBarras, t('production.assignBoxesPallet.oldLabelsRemain'))
    return true
  }

  async function savePending() {
    if (loadState.value === 'failed') await load()
    const sent = cajas.value.filter(list.isPending)
    if (!sent.length || loadState.value === 'failed' || !(await clearOldEtiquetas(sent))) return false
    const reply = await erp.writeAction(
      () => callGuardarArticulosElaboradosRegistrosActividad(idPale, sent),
      { preloader: false, onRefused: toastRefusal, tellFailure: toastConnectionFailed, reload: load },
    )
    if (!reply) return false

    const errors = { ERROR_AE: reply.Tag?.ERROR_AE ?? [], ERROR_RA: reply.Tag?.ERROR_RA ?? [] }
    for (const { mensaje, tag } of errors.ERROR_AE) tellRefusedCode(tag.CodigoBarras, mensaje)
    for (const { mensaje, tag } of errors.ERROR_RA) tellRefusedCode(tag.IdUnicoCodigoBarras, mensaje)
    const fromErp = await read()
    const remaining = list.refusedCajas(sent, errors)
    const savedOnes = fromErp ?? cajas.value.filter(caja => !list.isPending(caja))
    cajas.value = list.pendingFirst(list.withErpCajas(remaining, savedOnes))
    return true
  }

  return { cajas, loadState, registros, load, note, link, remove, savePending, discardPending }
}
