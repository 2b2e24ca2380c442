import type { ArticuloElaborado, CajasSinGuardar } from '@tillora/common/traceability/caja'
import { ref, shallowRef, watch } from 'vue'
import { findOnPale, readCajas } from '@/components/common/reading/findOnPale'
import { tellRefusedCode, type Reading } from '@/components/common/reading/useLastReading'
import {
  byToast,
  toastConnectionFailed,
  unsentIfOffline,
  useErpCall,
  type ErpCall,
  type ErpSteps,
} from '@/composables/useErpCall'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import {
  callAsociarArticuloElaboradoConPale,
  callEliminarAsociacionArticuloElaboradoConPale,
  callGuardarArticulosElaboradosRegistrosActividad,
} from '@/js/services/traceability/cajas'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { readPaleEnCurso } from '../readPaleEnCurso'
import { codigoOf } from './cajaCodes'
import * as list from './cajasList'
import { useCajaRegistros } from './useCajaRegistros'

/** So long a pallet seen in progress counts as such: boxes come by the second, and none should wait for two replies. */
const STAYS_EN_CURSO_MS = 10_000

export interface CajasTarget {
  idPunto: number
  /** Undefined when the point had no pallet in progress. */
  idPale?: number
  numeroSerie?: string
  /** Another tablet has finished it. */
  onOutdated: () => unknown
}

/** The boxes of one pallet, and of no other for as long as this lives. The caller runs those of one box one at a time. */
export function usePaleCajas({ idPunto, idPale = 0, numeroSerie, onOutdated }: CajasTarget) {
  const erp: ErpCall = useErpCall({ subject: `pale:${idPale}`, reload: () => load() })
  const store = useTraceabilityStore()
  const isThisPale = ({ IdPale }: CajasSinGuardar) => IdPale === idPale
  /** The unsaved ones outlive a lost token and a restart. */
  const cajas = shallowRef(store.cajasSinGuardar?.find(isThisPale)?.Cajas ?? [])
  const loadState = ref<'loading' | 'loaded' | 'failed'>('loading')
  const registros = useCajaRegistros(cajas)
  let seenEnCurso = Date.now() // By the host.
  let checkingEnCurso: ReturnType<typeof readPaleEnCurso> | undefined

  function keep(pending: ArticuloElaborado[]) {
    const others = store.cajasSinGuardar?.filter(entry => !isThisPale(entry)) ?? []
    const own = { IdPale: idPale, NumeroSerie: numeroSerie, Cajas: pending }
    store.cajasSinGuardar = pending.length ? [...others, own] : others
  }
  const stopKeeping = watch(
    () => list.pendingOf(cajas.value),
    (pending, before) => (pending.length || before.length) && keep(pending),
  )

  /** What is still under way must not bring them back. */
  function discardPending() {
    stopKeeping()
    keep([])
  }

  async function read(steps: Pick<ErpSteps, 'readAction'>) {
    const fromErp = await readCajas(steps, idPale)
    loadState.value = fromErp ? 'loaded' : 'failed'
    return fromErp
  }

  async function load(steps: Pick<ErpSteps, 'readAction'> = erp) {
    const asked = cajas.value
    const fromErp = await read(steps)
    if (fromErp) cajas.value = list.withErpCajas(cajas.value, fromErp, asked)
  }

  /** Undefined when the list does not come. */
  async function isListed(steps: ErpSteps, codigo: string) {
    await load(steps)
    return loadState.value === 'loaded' ? !!list.findCaja(cajas.value, codigo)?.Id : undefined
  }

  /** A box that is read again starts anew. False while it keeps old labels: both crews would be paid. */
  async function startAnew(steps: ErpSteps, caja: ArticuloElaborado, reading: Reading) {
    const notice = t('production.assignBoxesPallet.elaboratedArticleAlreadyExistsToastText')
    tellRefusedCode(caja.CodigoBarras, notice)
    const isCleared = await registros.clear(steps, caja)
    if (!isCleared) reading.refuse(t('production.assignBoxesPallet.oldLabelsRemain'))
    return isCleared
  }

  async function note(steps: ErpSteps, codigo: string, reading: Reading) {
    const previous = list.findCaja(cajas.value, codigo)
    if (previous && !(await startAnew(steps, previous, reading))) return
    cajas.value = list.withCaja(list.withoutCaja(cajas.value, codigo), list.localCaja(codigo, previous?.Id))
    return list.findCaja(cajas.value, codigo)
  }

  /** Boxes that are read meanwhile wait for the same reply. */
  async function isStillEnCurso(steps: ErpSteps, reading: Reading) {
    checkingEnCurso ??= readPaleEnCurso(steps, idPunto, {
      ...reading.callOptions,
      tellFailure: error => reading.callOptions.tellFailure(unsentIfOffline(error, !connectivity.isOnline())),
    }).finally(() => (checkingEnCurso = undefined))
    const enCurso = await checkingEnCurso
    if (enCurso === undefined) return void reading.refuse(t('common.checkYourConnection'))
    const isSame = enCurso?.Id_NumeroSerie === idPale
    if (isSame) seenEnCurso = Date.now()
    else {
      reading.refuse(
        enCurso
          ? t('production.palletizing.info.otherPalletInProgress', { pallet: enCurso.NumeroSerie })
          : t('production.palletizing.assigningTag.noPalletStarted'),
      )
      onOutdated()
    }
    return isSame
  }

  /** Gives the box when it is on the pallet and can take labels, even if only a reload has shown that. */
  async function link(steps: ErpSteps, codigo: string, reading: Reading, { withEtiquetas = false } = {}) {
    // Mostly without an await: the box's request then leaves before the screen is drawn anew.
    const isJustSeen = Date.now() - seenEnCurso < STAYS_EN_CURSO_MS
    if (!isJustSeen && !(await isStillEnCurso(steps, reading))) return
    const before = cajas.value
    const reply = await steps.writeReply(() => callAsociarArticuloElaboradoConPale(idPale, false, [codigo]), {
      ...reading.callOptions,
      look: () => isListed(steps, codigo),
    })
    if (!reply) return
    if (!reply.Valor) {
      seenEnCurso = 0 // The next one looks whether the pallet is the reason.
      return void reading.refuse(reply.Mensaje)
    }
    // The reply need not name the box. Its labels need to know it; without them the list is loaded next.
    const find = () => reply.Tag?.[0] ?? list.findCaja(cajas.value, codigo)
    if (withEtiquetas && !find()?.Id) await load(steps)
    const caja = find() ?? list.localCaja(codigo)
    if (!caja.Id && !withEtiquetas) return caja
    cajas.value = list.withCaja(cajas.value, caja)
    const isRepeated = !!list.findCaja(before, caja)?.Id || list.registrosOf(caja).length > 0
    if (isRepeated && withEtiquetas && !(await startAnew(steps, caja, reading))) return
    return caja
  }

  /**
   * A box without a reply stays until it is read again, saved with the others or taken off. It is marked if it may be
   * booked. Its reading counts once the ERP lists it.
   */
  function keepUnanswered(codigo: string, reading: Reading) {
    const findListed = () => list.findCaja(cajas.value, codigo)
    const mensajeError = reading.isUnsent() ? undefined : reading.outcome.detail!
    // What was not sent changes nothing of a box that is there.
    if (mensajeError || !findListed())
      cajas.value = list.withCaja(cajas.value, { ...list.localCaja(codigo), mensajeError })
    watch(
      () => !!findListed()?.Id,
      isSaved => isSaved && reading.accept(),
    )
  }

  async function takeOff(steps: ErpSteps, caja: ArticuloElaborado) {
    const listed = await findOnPale(steps, idPale, caja)
    return (
      listed &&
      steps.writeAction(() => callEliminarAsociacionArticuloElaboradoConPale(codigoOf(listed)), {
        preloader: t('production.assignBoxesPallet.deleteElaboratedArticle.preloaderText'),
        tellFailure: toastConnectionFailed,
      })
    )
  }

  async function remove(steps: ErpSteps, caja: ArticuloElaborado) {
    if (!caja.Id || (await takeOff(steps, caja))) cajas.value = list.withoutCaja(cajas.value, caja)
    if (caja.Id) await load(steps)
  }

  /** A save that came late has left its labels on the boxes that were read again since: both crews would be paid. */
  async function clearOldEtiquetas(steps: ErpSteps, pending: ArticuloElaborado[]) {
    for (const caja of pending)
      if (caja.sinSincronizar && !(await registros.clear(steps, caja, { except: list.registrosOf(caja) })))
        return void tellRefusedCode(caja.CodigoBarras, t('production.assignBoxesPallet.oldLabelsRemain'))
    return true
  }

  const pendingCajas = () => list.pendingOf(cajas.value)

  /** What is read during a save stays for the next one. */
  async function savePending(steps: ErpSteps) {
    if (loadState.value !== 'loaded') await load(steps)
    if (loadState.value !== 'loaded' || !(await clearOldEtiquetas(steps, pendingCajas()))) return false
    const sent = pendingCajas()
    if (!sent.length) return false
    const reply = await steps.writeAction(
      () => callGuardarArticulosElaboradosRegistrosActividad(idPale, sent),
      { ...byToast(), preloader: false },
    )
    if (!reply) return false

    const errors = { ERROR_AE: reply.Tag?.ERROR_AE ?? [], ERROR_RA: reply.Tag?.ERROR_RA ?? [] }
    for (const { mensaje, tag } of errors.ERROR_AE) tellRefusedCode(tag.CodigoBarras, mensaje)
    for (const { mensaje, tag } of errors.ERROR_RA) tellRefusedCode(tag.IdUnicoCodigoBarras, mensaje)
    const fromErp = await read(steps)
    const readSince = pendingCajas().filter(caja => !sent.includes(caja))
    const savedOnes = fromErp ?? cajas.value.filter(caja => !list.isPending(caja))
    const saved = list.withErpCajas(list.refusedCajas(sent, errors), savedOnes)
    cajas.value = list.withErpCajas(readSince, list.pendingFirst(saved))
    return true
  }

  return {
    cajas,
    loadState,
    registros,
    load,
    note,
    link,
    keepUnanswered,
    remove,
    discardPending,
    /** Gives whether the boxes were saved. */
    async savePending() {
      const what = t('production.assignBoxesPallet.saveCount', { count: pendingCajas().length })
      return (await erp.begin(savePending, { what }).ended).result
    },
  }
}
