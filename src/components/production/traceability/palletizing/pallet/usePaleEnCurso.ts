import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { VerificarExistePartidaActivaParaFamilia } from '@tillora/common/traceability/partidaActiva'
import { useSettingRef } from '@tillora/settings'
import type { Ref } from 'vue'
import { toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callEliminarPaleEnCursoEnPuntoPaletizado,
  callIniciarPale,
  callMoverPalePuntoPaletizadoParaRetrabajarlo,
} from '@/js/services/traceability/paletizado/paleEnCurso'
import { callUltimosArticuloNumeroSerieConfeccionados } from '@/js/services/traceability/procedimientos/paletizado'
import { confirmReservedPales, RESERVED_PALES } from '../reservedPales'
import { keyOf, type PaleEnCurso, type Pedido } from '../work'
import type { Station } from '../useStation'
import { finishPale, type FinishQuestions } from './finishPale'
import { requireShownPale } from './shownPale'

export interface FinishPopups extends FinishQuestions {
  weigh: (pale: UnidadContenedora) => unknown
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
  const { linea, punto, pedidos, pedidoEnCurso, paleEnCurso, paleSeleccionado, operate, reload } = station

  async function requestStart(erp: ErpSteps, pedido: Pedido, checksReservas: boolean) {
    const started = await erp.writeAction(
      () => callIniciarPale(punto.value!.Id, linea.value!.Id, pedido.IdLineaPedidoVenta, checksReservas),
      {
        preloader: 'Iniciando Palé',
        async onRefused(refusal) {
          if (refusal.Codigo !== RESERVED_PALES) toastRefusal(refusal)
          else if (await confirmReservedPales(refusal.Mensaje)) await requestStart(erp, pedido, false)
        },
      },
    )
    if (started) void reload()
  }

  const start = (pedido: Pedido) =>
    operate(async erp => {
      if (pedidoEnCurso.value) return Failure(t('production.palletizing.info.needToFinishCurrentOrder'))
      if (pedidos.value.map(keyOf)[0] !== keyOf(pedido))
        return Failure(t('production.palletizing.info.orderMustHaveHigherOrder'))
      const goAhead =
        VerificarExistePartidaActivaParaFamilia(partidasActivas.value, pedido.Producto?.Familia) ||
        (await confirm({
          title: t('production.palletizing.noActiveBatchFamily.title'),
          text: t('production.palletizing.noActiveBatchFamily.text'),
        }))
      if (goAhead) await requestStart(erp, pedido, true)
    })

  async function weighLatest(erp: ErpSteps, idPunto: number) {
    const latest = await erp.read(() => callUltimosArticuloNumeroSerieConfeccionados(idPunto, 1), {
      background: true,
    })
    if (latest?.[0]) popups().weigh(latest[0])
  }

  const finish = () =>
    operate(async erp => {
      const pale = paleEnCurso.value
      if (!pale || !(await finishPale({ ...pale, erp, ask: popups(), reload }))) return
      void reload()
      if (useSettingRef('Paletizado.FinPale.Pesaje').value) void weighLatest(erp, pale.punto.Id)
    })

  const remove = () =>
    operate(async erp => {
      const pale = paleSeleccionado.value
      if (!pale) return Failure(t('production.palletizing.info.needToSelectAnOrderOrActivePallet'))
      if (!(await confirmDeletion(pale))) return

      const preloader = t('production.palletizing.resetPalletizingPoint.preloaderText')
      if (!(await requireShownPale(erp, pale, { preloader }, reload))) return
      const { pedido } = pale
      const removed = await erp.writeAction(
        () =>
          callEliminarPaleEnCursoEnPuntoPaletizado(
            pale.punto.Id,
            pedido?.IdLineaPedidoVenta ?? 0,
            pedido?.IdPartesProduccionPrevistoSalidaPuntoPaletizado ?? 0,
            pedido?.OrdenProduccion?.Id ?? 0,
          ),
        {
          preloader,
          onRefused(refusal) {
            toastRefusal(refusal)
            if (!pedido) void reload()
          },
        },
      )
      if (!removed) return
      void reload()
      Toast(
        pedido
          ? t('production.palletizing.info.palletRemoveAndReplanified')
          : t('production.palletizing.info.palletHasBeenRemoved'),
      )
    })

  const reopen = ({ Id }: { Id: number }) =>
    operate(async erp => {
      const target = punto.value!
      if (paleEnCurso.value) return Failure(t('DetenerPaleEnCursoAntesDeReabrir'))
      if (target.AsignacionManualDatosOrigenCajas)
        return Failure(t('PaleNoReabiertoPuntoPalUtilizaAsignacionManualDatosOrigenCajas'))

      const reopened = await erp.writeAction(
        () => callMoverPalePuntoPaletizadoParaRetrabajarlo(Id, target.Id),
        {
          preloader: t('GenerandoRetrabajoPale'),
          cancellable: true,
          onRefused: toastRefusal,
        },
      )
      if (!reopened) return
      target.UbicacionPalesProducidos = target.UbicacionDefectoPalesProducidos
      void reload()
      Toast(t('production.palletizing.info.palletReopenedForRework'))
      Toast(t('RetrabajoPaleRealizado'))
    })

  return { start, finish, remove, reopen }
}
