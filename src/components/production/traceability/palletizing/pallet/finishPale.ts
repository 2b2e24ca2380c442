import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import { toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callCalcularDatosOrigenPorPedidoFinPale,
  callDatosOrigenPuntoPaletizadoRegistroActivoTiempos,
} from '@/js/services/traceability/paletizado/datosOrigen'
import { callCambiarTipoEnvasadoXPuntoPaletizado } from '@/js/services/traceability/paletizado/envasado'
import { callFinalizarPaleEnUbicacion } from '@/js/services/traceability/paletizado/finPale'
import { callAsignarTagNFCPorPale } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import {
  callArticuloTieneFamiliaGenericaSinFormulacion,
  callListaArticulosPrevistosFamiliaGenericaPedido,
} from '@/js/services/traceability/procedimientos/paletizado'
import type { PaleEnCurso } from '../work'
import { isStillShown, requireShownPale } from './shownPale'

/** The popups that a finish may wait for. Each gives undefined when it is closed without an answer. */
export interface FinishQuestions {
  variedad: (articulos: Articulo[]) => Promise<Articulo | undefined>
  /** Gives the pallet that it showed, once its origin data are saved. */
  origen: (pale: PaleEnCurso) => Promise<number | undefined>
  tag: () => Promise<string | number | undefined>
}

interface Finish extends PaleEnCurso {
  erp: ErpSteps
  ask: FinishQuestions
  reload: () => unknown
  /** The pallet has been read again. Nobody waits for that twice. */
  isChecked?: boolean
}

/** Gives whether the finish goes on. One that does not apply lets it. */
type Step = (finish: Finish) => Promise<unknown>

const { Alert, Toast } = BkNotification

const takesVariedad = ({ pedido }: Finish) =>
  !!pedido && useParamRef('ActualizarConfeccionPrevistaFamiliaGenericaPedido').value

const asksForOrigen = (finish: Finish) =>
  finish.punto.AsignacionManualDatosOrigenCajas && finish.punto.UtilizarUIC && !takesVariedad(finish)

const checkPale: Step = async finish =>
  (finish.isChecked ||= await requireShownPale(
    finish.erp,
    finish,
    { preloader: t('production.palletizing.finishPale.preloaderText') },
    finish.reload,
  ))

const chooseVariedad: Step = async finish => {
  const { erp, punto, pedido, ask, reload } = finish
  if (!pedido || !takesVariedad(finish)) return true

  const id = pedido.IdLineaPedidoVenta
  const waiting = {
    preloader: t('production.palletizing.finishWithChangeOfVariety.preloaderText'),
    cancellable: true,
    stillWanted: () => !erp.isCancelled(),
  }
  const generic = await erp.read(() => callArticuloTieneFamiliaGenericaSinFormulacion(id), waiting)
  if (!generic?.length) return !!generic
  const volcados = await erp.read(() => callListaArticulosPrevistosFamiliaGenericaPedido(id), waiting)
  if (!volcados) return false
  if (!volcados.length)
    return Alert(t('production.palletizing.finishWithChangeOfVariety.noArticlesDumped'), t('common.error'))
  if (volcados.length === 1) return true

  const variedad = await ask.variedad(volcados)
  if (!variedad || !(await checkPale(finish))) return false
  const { Pale, Envase, Marca, CantidadEnvasesPorPalet: envases } = pedido
  const changed = await erp.writeAction(
    () =>
      callCambiarTipoEnvasadoXPuntoPaletizado(
        punto.Id,
        Pale.Id,
        Envase.Id,
        variedad.Id,
        Marca?.Id ?? 0,
        envases,
      ),
    {
      preloader: t('production.palletizing.changePackagingType.preloaderText'),
      cancellable: true,
      onRefused: () => Alert(t('production.palletizing.changePackagingType.error'), t('common.error')),
      reload,
    },
  )
  if (changed) reload() // The card must show the change even if the finish ends at a later step.
  return changed
}

const assignOrigen: Step = async finish =>
  !asksForOrigen(finish) || (finish.id = await finish.ask.origen(finish))

const assignTag: Step = async finish => {
  const { erp, punto, reopened, ask, reload } = finish
  if (!punto.AsignarTagNFC || reopened || asksForOrigen(finish)) return true
  const tag = await ask.tag()
  if (tag === undefined) return false

  const waiting = { preloader: t('production.palletizing.assigningTag.preloaderText'), cancellable: true }
  const pales = await erp.readReply(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(punto.Id, 0),
    waiting,
  )
  if (!pales) return false
  const pale = pales.Valor ? cargaLegibleDe(pales)?.PalesEnCurso?.[0] : undefined
  // Without the pallet's id the ERP judges the tag by itself.
  if (!pales.Valor) Alert(t('production.palletizing.assigningTag.cannotGetStartedPallet'), t('common.error'))
  else if (!isStillShown(finish, pale ?? null, reload)) return false
  finish.isChecked = true

  const assignment = await erp.writeAction(() => callAsignarTagNFCPorPale(tag, pale?.Id_NumeroSerie), {
    ...waiting,
    onRefused: toastRefusal,
  })
  if (assignment) Toast(t('production.palletizing.assigningTag.tagAssigned'))
  return assignment
}

const requireOrigen: Step = async ({ erp, punto }) => {
  if (punto.UtilizarUIC || !useParamRef('BloquearFinPaletSinDatosOrigen').value) return true
  const origen = await erp.readReply(() => callDatosOrigenPuntoPaletizadoRegistroActivoTiempos(punto.Id), {
    cancellable: true,
  })
  if (origen && !origen.Valor) Alert(t('production.palletizing.info.noOriginData'), t('common.alert'))
  return origen?.Valor
}

const computeOrigenByPedido: Step = async ({ erp, linea, punto, pedido }) => {
  if (!linea.AsignarDatosOrigenPorPedido) return true
  const origen = await erp.readReply(
    () => callCalcularDatosOrigenPorPedidoFinPale(punto.Id, pedido?.IdLineaPedidoVenta ?? 0),
    { preloader: t('production.palletizing.getOriginData.preloaderText'), cancellable: true },
  )
  if (!origen || erp.isCancelled()) return false
  return (
    origen.Valor ||
    confirm({
      title: t('production.palletizing.getOriginData.noOriginDataAlert.title'),
      text: t('production.palletizing.getOriginData.noOriginDataAlert.text'),
    })
  )
}

const STEPS = [chooseVariedad, assignOrigen, assignTag, requireOrigen, computeOrigenByPedido, checkPale]

/** Goes through the steps that point, line and parameters ask for. Gives whether the ERP has finished the pallet. */
export async function finishPale(finish: Finish) {
  const { erp, linea, punto, pedido, reload } = finish
  for (const step of STEPS) if (!(await step(finish)) || erp.isCancelled()) return false

  const idUbicacion = punto.UbicacionPalesProducidos?.Id ?? 0
  const print = useSettingRef('Paletizado.FinPale.ImprimirEtiqueta').value
  const done = await erp.writeAction(
    () => callFinalizarPaleEnUbicacion(punto.Id, linea.Id, !!pedido, idUbicacion, print),
    { preloader: t('production.palletizing.finishPale.preloaderText'), onRefused: toastRefusal, reload },
  )
  if (done) Toast(pedido ? done.Mensaje : t('production.palletizing.info.finishPalletSuccess'))
  return !!done
}
