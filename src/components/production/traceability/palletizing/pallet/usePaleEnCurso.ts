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
import { confirmarPalesReservados, PALES_RESERVADOS } from '../preguntas'
import { claveDe, type PaleEnCurso, type Pedido } from '../trabajo'
import type { Puesto } from '../usePuestoDePaletizado'
import { finalizarPale, type PreguntasDeFin } from './finalizarPale'

export interface PopupsDeFin extends PreguntasDeFin {
  pesar: (pale: UnidadContenedora) => unknown
}

const { Toast } = BkNotification

const confirmarEliminacion = ({ envasado, punto }: PaleEnCurso) =>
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
  puesto: Puesto,
  partidasActivas: Ref<Partida[] | null>,
  popups: () => PopupsDeFin,
) {
  const { linea, punto, pedidos, pedidoEnCurso, paleEnCurso, paleSeleccionado, operar, recargar } = puesto

  async function pedirInicio(erp: ErpSteps, pedido: Pedido, verificarReservas: boolean) {
    const iniciado = await erp.writeAction(
      () => callIniciarPale(punto.value!.Id, linea.value!.Id, pedido.IdLineaPedidoVenta, verificarReservas),
      {
        preloader: 'Iniciando Palé',
        async onRefused(rechazo) {
          if (rechazo.Codigo !== PALES_RESERVADOS) toastRefusal(rechazo)
          else if (await confirmarPalesReservados(rechazo.Mensaje)) await pedirInicio(erp, pedido, false)
        },
      },
    )
    if (iniciado) void recargar()
  }

  const iniciar = (pedido: Pedido) =>
    operar(async erp => {
      if (pedidoEnCurso.value) return Toast(t('production.palletizing.info.needToFinishCurrentOrder'))
      if (pedidos.value.map(claveDe)[0] !== claveDe(pedido))
        return Toast(t('production.palletizing.info.orderMustHaveHigherOrder'))
      const adelante =
        VerificarExistePartidaActivaParaFamilia(partidasActivas.value, pedido.Producto?.Familia) ||
        (await confirm({
          title: t('production.palletizing.noActiveBatchFamily.title'),
          text: t('production.palletizing.noActiveBatchFamily.text'),
        }))
      if (adelante) await pedirInicio(erp, pedido, true)
    })

  async function pesarUltimo(erp: ErpSteps, idPunto: number) {
    const ultimos = await erp.read(() => callUltimosArticuloNumeroSerieConfeccionados(idPunto, 1), {
      background: true,
    })
    if (ultimos?.[0]) popups().pesar(ultimos[0])
  }

  const finalizar = () =>
    operar(async erp => {
      const pale = paleEnCurso.value
      if (!pale || !(await finalizarPale({ ...pale, erp, preguntar: popups(), reload: recargar }))) return
      void recargar()
      if (useSettingRef('Paletizado.FinPale.Pesaje').value) void pesarUltimo(erp, pale.punto.Id)
    })

  const eliminar = () =>
    operar(async erp => {
      const pale = paleSeleccionado.value
      if (!pale) return Toast(t('production.palletizing.info.needToSelectAnOrderOrActivePallet'))
      if (!(await confirmarEliminacion(pale))) return

      const { pedido } = pale
      const eliminado = await erp.writeAction(
        () =>
          callEliminarPaleEnCursoEnPuntoPaletizado(
            pale.punto.Id,
            pedido?.IdLineaPedidoVenta ?? 0,
            pedido?.IdPartesProduccionPrevistoSalidaPuntoPaletizado ?? 0,
            pedido?.OrdenProduccion?.Id ?? 0,
          ),
        {
          preloader: t('production.palletizing.resetPalletizingPoint.preloaderText'),
          onRefused(rechazo) {
            toastRefusal(rechazo)
            if (!pedido) void recargar()
          },
        },
      )
      if (!eliminado) return
      void recargar()
      Toast(
        pedido
          ? t('production.palletizing.info.palletRemoveAndReplanified')
          : t('production.palletizing.info.palletHasBeenRemoved'),
      )
    })

  const reabrir = ({ Id }: { Id: number }) =>
    operar(async erp => {
      const destino = punto.value!
      if (paleEnCurso.value) return Toast(t('DetenerPaleEnCursoAntesDeReabrir'))
      if (destino.AsignacionManualDatosOrigenCajas)
        return Toast(t('PaleNoReabiertoPuntoPalUtilizaAsignacionManualDatosOrigenCajas'))

      const reabierto = await erp.writeAction(
        () => callMoverPalePuntoPaletizadoParaRetrabajarlo(Id, destino.Id),
        {
          preloader: t('GenerandoRetrabajoPale'),
          cancellable: true,
          onRefused: toastRefusal,
        },
      )
      if (!reabierto) return
      destino.UbicacionPalesProducidos = destino.UbicacionDefectoPalesProducidos
      void recargar()
      Toast(t('production.palletizing.info.palletReopenedForRework'))
      Toast(t('RetrabajoPaleRealizado'))
    })

  return { iniciar, finalizar, eliminar, reabrir }
}
