/*
 * Runs the operations on a point's pallet, from its start to its deletion or reopening. Each one
 * goes through the station, checks the state again right before it writes, and loads the work
 * again after a success. Point and pallet are captured early, because the operator may move on
 * while a request or a question is open. Finishing uses `begin` instead of `operate`, as it has to
 * know whether the operator still waited for the end: that decides between opening the weighing
 * sheet and only telling that the pallet was not weighed.
 */
import { hasCodigo } from '@tillora/common/respuesta'
import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { Partida } from '@tillora/common/traceability/partida'
import { VerificarExistePartidaActivaParaFamilia } from '@tillora/common/traceability/partidaActiva'
import { useSettingRef } from '@tillora/settings'
import type { Ref } from 'vue'
import { dropUnsavedCajas } from '@/components/production/traceability/boxes/unsavedCajas'
import { isStillEnCurso, readPaleEnCurso } from '@/components/production/traceability/readPaleEnCurso'
import { toastRefusal } from '@/composables/useErpCall'
import { useErpReads } from '@/composables/useErpReads'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import {
  callEliminarPaleEnCursoEnPuntoPaletizado,
  callIniciarPale,
  callMoverPalePuntoPaletizadoParaRetrabajarlo,
} from '@/js/services/traceability/paletizado/paleEnCurso'
import { callUltimosArticuloNumeroSerieConfeccionados } from '@/js/services/traceability/procedimientos/paletizado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { confirmReservedPales, RESERVED_PALES } from '../reservedPales'
import { keyOf, nameOf, textOf, type PaleEnCurso, type Pedido } from '../work'
import type { Station } from '../useStation'
import { finishPale, type FinishQuestions } from './finishPale'

/**
 * `PesoBruto` is left out when the weight so far is unknown.
 */
export interface PaleToWeigh {
  Id: number
  NumeroSerie: string
  PesoBruto?: number
}

export interface FinishPopups extends FinishQuestions {
  weigh: (pale: PaleToWeigh) => unknown
}

const { Failure, Toast } = BkNotification

const confirmDeletion = ({ envasado, punto }: PaleEnCurso) =>
  confirm({
    title: t('production.palletizing.resetPalletizingPoint.title'),
    text: t('production.palletizing.resetPalletizingPoint.text', {
      product: envasado.Articulo?.Nombre,
      point: punto.Nombre,
    }),
    cancel: t('production.palletizing.resetPalletizingPoint.keep'),
    ok: t('production.palletizing.resetPalletizingPoint.confirm'),
    danger: true,
  })

/** The life of a pallet at the point: start, finish, deletion and reopening. */
export function usePaleEnCurso(
  station: Station,
  partidasActivas: Ref<Partida[] | null>,
  popups: () => FinishPopups,
) {
  const { linea, punto, pedidos, pedidoEnCurso, paleEnCurso, paleSeleccionado } = station
  const { operate, begin, reload } = station
  const { isActive } = usePage()
  const store = useTraceabilityStore()

  async function start(pedido: Pedido) {
    const what = t('production.palletizing.works.start', { order: textOf(pedido) })
    const started = await operate(what, async erp => {
      // Read once, before the first await, so that the later requests name the point and line
      // where the start began.
      const [idPunto, idLinea] = [punto.value!.Id, linea.value!.Id]
      if (pedidoEnCurso.value) return Failure(t('production.palletizing.info.needToFinishCurrentOrder'))
      // Only the first planned order may start. Keys are compared and not objects, and an empty
      // list has no first key to match.
      if (pedidos.value.map(keyOf)[0] !== keyOf(pedido))
        return Failure(t('production.palletizing.info.orderMustHaveHigherOrder'))
      // A function, because it is asked again after the panels have been loaded and
      // `partidasActivas` may have changed.
      const isDumped = () =>
        VerificarExistePartidaActivaParaFamilia(partidasActivas.value, pedido.Producto?.Familia)
      if (!isDumped()) {
        await erp.read(station.reloadPanels) // The list may be from before the last dump.
        if (punto.value?.Id !== idPunto) return // It is now of the point to which the operator has gone on.
      }
      // Asks only if the family still has no active batch after loading. A no makes this falsy,
      // and nothing is sent.
      const goAhead =
        isDumped() ||
        (await erp.ask(() =>
          confirm({
            title: t('production.palletizing.noActiveBatchFamily.title'),
            text: t('production.palletizing.noActiveBatchFamily.text'),
          }),
        ))

      // Calls itself for reserved pallets. The first request goes out with true; if the ERP
      // refuses with `RESERVED_PALES` and the operator confirms, the same start is sent with
      // false. Any other refusal is only shown, and a no ends it without a result.
      const request = async (checksReservas: boolean): Promise<unknown> => {
        const started = await erp.writeReply(
          () => callIniciarPale(idPunto, idLinea, pedido.IdLineaPedidoVenta, checksReservas),
          { preloader: t('production.palletizing.startPallet.preloaderText') },
        )
        if (!started || started.Valor) return started
        if (!hasCodigo(started, RESERVED_PALES)) return toastRefusal(started)
        if (await erp.ask(() => confirmReservedPales(started.Mensaje))) return request(false)
      }
      return goAhead && request(true)
    })
    if (started) void reload()
  }

  const tellNotWeighed = (shown: PaleEnCurso) =>
    Failure(t('production.palletizing.info.notWeighed', { pallet: nameOf(shown) }), 6000)

  /** Opens its sheet also when nobody can say what it weighed so far. */
  async function askWeight({ weigh }: FinishPopups, shown: PaleEnCurso, entry?: PaleConfeccionado) {
    const call = () => callUltimosArticuloNumeroSerieConfeccionados(shown.punto.Id, 1)
    // A failed read is kept silent and counts as no latest pallet, because the sheet can open
    // without a weight.
    const [latest] = (await station.erp.read(call, { tellFailure: () => {} })) ?? []
    // Without an entry nothing identifies the finished pallet, so the latest one made at the point
    // stands for it.
    if (!entry) return latest ? weigh(latest) : tellNotWeighed(shown)
    const { Id_NumeroSerie: Id, NumeroSerie } = entry
    // The weight is taken over only if it belongs to this pallet. If pallet 812 was finished and
    // the latest read is 811, the sheet opens for 812 with no weight instead of that of 811.
    weigh({ Id, NumeroSerie, PesoBruto: latest?.Id === Id ? latest.PesoBruto : undefined })
  }

  /** After no reply, also when the page has been left. */
  async function isNoLongerEnCurso({ entry, punto }: PaleEnCurso) {
    const now = entry && (await readPaleEnCurso(useErpReads(), punto.Id, { background: true }))
    // Undefined means that nothing is known, and gives false. For entry 812, a reading of null or
    // of pallet 813 gives true, and 812 itself gives false.
    return now !== undefined && now?.Id_NumeroSerie !== entry?.Id_NumeroSerie
  }

  async function finish(shown: PaleEnCurso) {
    // Taken before any waiting, so that the finish and the weighing use the same popups.
    const ask = popups()
    const what = t('production.palletizing.works.finish', { pallet: nameOf(shown) })
    // Passes a copy. `finishPale` may set another `entry` on it while `shown` stays as it was,
    // which is why the lines below use `finished.entry`.
    const { released, ended } = begin(what, erp => finishPale({ ...shown, erp, ask, reload }))
    // False when `released` came first: the finish still runs, but the operator no longer waits
    // for it.
    const isAwaited = !!(await Promise.race([released, ended]))
    const { how, result: finished } = await ended
    // Done for a finish that nobody waited for too, since the pallet is closed either way.
    if (finished?.entry) dropUnsavedCajas(finished.entry.Id_NumeroSerie)
    if (finished && isAwaited) {
      Toast(
        shown.pedido && finished.Mensaje
          ? joinNames(textOf(shown.pedido), finished.Mensaje)
          : joinNames(t('production.palletizing.info.finishPalletSuccess'), finished.entry?.NumeroSerie),
      )
      void reload()
    }
    if (!useSettingRef('Paletizado.FinPale.Pesaje').value) return
    // The sheet opens only for an operator who waited and is still on this page. Otherwise a
    // finished pallet is reported as not weighed. After no reply this is said only if the point
    // demonstrably has another pallet or none.
    if (finished && isAwaited && isActive.value) void askWeight(ask, shown, finished.entry)
    else if (finished || (how === 'unanswered' && (await isNoLongerEnCurso(shown)))) tellNotWeighed(shown)
  }

  async function remove() {
    const shown = paleSeleccionado.value
    if (!shown) return
    const { entry, pedido, punto } = shown
    const what = t('production.palletizing.works.delete', { pallet: nameOf(shown) })
    const removed = await operate(what, async erp => {
      if (!(await erp.ask(() => confirmDeletion(shown)))) return
      const preloader = t('production.palletizing.resetPalletizingPoint.preloaderText')
      // The deletion names the point and the order but not the pallet. This check comes after the
      // question, during which the pallet may have been finished elsewhere, and keeps the next one
      // from being deleted in its place.
      if (!(await isStillEnCurso(erp, punto.Id, entry, { preloader }))) return
      return erp.writeAction(
        () =>
          callEliminarPaleEnCursoEnPuntoPaletizado(
            punto.Id,
            pedido?.IdLineaPedidoVenta ?? 0,
            pedido?.IdPartesProduccionPrevistoSalidaPuntoPaletizado ?? 0,
            pedido?.OrdenProduccion?.Id ?? 0,
          ),
        { preloader, onRefused: toastRefusal },
      )
    })
    if (!removed) return
    void reload()
    Toast(
      pedido
        ? t('production.palletizing.info.palletRemoveAndReplanified')
        : t('production.palletizing.info.palletHasBeenRemoved'),
    )
  }

  async function reopen({ Id, NumeroSerie }: { Id: number; NumeroSerie: string }) {
    const what = t('production.palletizing.works.reopen', { pallet: NumeroSerie })
    const reopened = await operate(what, async erp => {
      const target = punto.value!
      // The point must be free before a pallet is moved to it.
      if (paleEnCurso.value) return Failure(t('DetenerPaleEnCursoAntesDeReabrir'))
      if (target.AsignacionManualDatosOrigenCajas)
        return Failure(t('PaleNoReabiertoPuntoPalUtilizaAsignacionManualDatosOrigenCajas'))

      const moved = await erp.writeAction(() => callMoverPalePuntoPaletizadoParaRetrabajarlo(Id, target.Id), {
        preloader: t('GenerandoRetrabajoPale'),
        onRefused: toastRefusal,
      })
      if (moved) {
        station.changeUbicacion(target, undefined)
        // The reopened pallet leaves the list of edited reworks; if there is no list, it becomes
        // null.
        store.idsRetrabajosEditados = store.idsRetrabajosEditados?.filter(id => id !== Id) ?? null
      }
      // Hands the point out with the result, because `punto` may be another one by the time the
      // message names it.
      return moved && { punto: target }
    })
    if (!reopened) return
    void reload()
    const place = reopened.punto.UbicacionDefectoPalesProducidos
    Toast(
      joinNames(
        t('production.palletizing.info.palletReopenedForRework'),
        NumeroSerie,
        reopened.punto.Codigo,
        place && t('production.palletizing.activePallet.location', { name: place.Nombre }),
      ),
    )
    Toast(t('RetrabajoPaleRealizado'))
  }

  return { start, finish, remove, reopen }
}
