/*
 * Finishes the pallet in progress at a point, after a fixed chain of checks and questions. The
 * steps share one `Fin`, which carries the pallet's data, the ERP access and the popups, and hand
 * nothing to each other: a step only says whether to go on. The first falsy answer or a
 * cancellation ends the chain before the finishing call. What earlier steps have already written
 * to the ERP is not undone then.
 */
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
import type { PaleEnCurso } from '../trabajo'

/** The popups that a finish may wait for. Each gives undefined when it is closed without an answer. */
export interface PreguntasDeFin {
  variedad: (articulos: Articulo[]) => Promise<Articulo | undefined>
  /** True once the origin data are saved. */
  origen: (pale: PaleEnCurso) => Promise<boolean | undefined>
  tag: () => Promise<string | number | undefined>
}

/**
 * Extends the pallet's own data, so that a step can hand the whole object to a popup as the
 * pallet.
 */
interface Fin extends PaleEnCurso {
  erp: ErpSteps
  preguntar: PreguntasDeFin
  reload: () => unknown
}

/** Gives whether the finish goes on. One that does not apply lets it. */
type Paso = (fin: Fin) => Promise<unknown>

const { Alert, Toast } = BkNotification

const admiteVariedad = ({ pedido }: Fin) =>
  !!pedido && useParamRef('ActualizarConfeccionPrevistaFamiliaGenericaPedido').value

/**
 * Excludes the choice of a variety, so one finish never asks for both. `asignarTag` also steps
 * aside when this holds.
 */
const pideOrigen = (fin: Fin) =>
  fin.punto.AsignacionManualDatosOrigenCajas && fin.punto.UtilizarUIC && !admiteVariedad(fin)

const elegirVariedad: Paso = async fin => {
  const { erp, punto, pedido, preguntar, reload } = fin
  if (!pedido || !admiteVariedad(fin)) return true

  const id = pedido.IdLineaPedidoVenta
  const espera = {
    preloader: t('production.palletizing.finishWithChangeOfVariety.preloaderText'),
    cancellable: true,
    stillWanted: () => !erp.isCancelled(),
  }
  const genericos = await erp.read(() => callArticuloTieneFamiliaGenericaSinFormulacion(id), espera)
  // An empty list means that the order has nothing generic, and the finish goes on. Without a list
  // the read has failed, and it stops.
  if (!genericos?.length) return !!genericos
  const volcados = await erp.read(() => callListaArticulosPrevistosFamiliaGenericaPedido(id), espera)
  if (!volcados) return false
  if (!volcados.length)
    return Alert(t('production.palletizing.finishWithChangeOfVariety.noArticlesDumped'), t('common.error'))
  // With a single dumped article there is nothing to choose, and the packaging stays as it is.
  if (volcados.length === 1) return true

  const variedad = await preguntar.variedad(volcados)
  if (!variedad) return false
  // The call takes the whole packaging, so the order's other values are sent along unchanged and
  // only the article is replaced.
  const { Pale, Envase, Marca, CantidadEnvasesPorPalet: envases } = pedido
  const cambiada = await erp.writeAction(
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
  if (cambiada) reload() // The card must show the change even if the finish ends at a later step.
  return cambiada
}

/**
 * Gives true when no origins are asked for, otherwise the popup's answer, where closing it gives
 * undefined and stops the finish.
 */
const asignarOrigen: Paso = async fin => !pideOrigen(fin) || fin.preguntar.origen(fin)

const asignarTag: Paso = async fin => {
  const { erp, punto, reabierto, preguntar } = fin
  // A reopened pallet is not asked for a tag.
  if (!punto.AsignarTagNFC || reabierto || pideOrigen(fin)) return true
  const tag = await preguntar.tag()
  // Compares with undefined because only that means a closed popup. A tag of 0 or an empty text
  // would still count as an answer.
  if (tag === undefined) return false

  const espera = { preloader: t('production.palletizing.assigningTag.preloaderText'), cancellable: true }
  const pales = await erp.readReply(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(punto.Id, 0),
    espera,
  )
  if (!pales) return false
  // The id is looked for only in a reply with a truthy `Valor`. Such a reply without an id means
  // that no pallet has been started, and no tag is written; with a falsy `Valor` the tag is sent
  // without an id.
  const idPale = pales.Valor ? cargaLegibleDe(pales)?.PalesEnCurso?.[0]?.Id_NumeroSerie : undefined
  // Without the pallet's id the ERP judges the tag by itself.
  if (!pales.Valor) Alert(t('production.palletizing.assigningTag.cannotGetStartedPallet'), t('common.error'))
  else if (!idPale) return Toast(t('production.palletizing.assigningTag.noPalletStarted'))

  const asignado = await erp.writeAction(() => callAsignarTagNFCPorPale(tag, idPale), {
    ...espera,
    onRefused: toastRefusal,
  })
  if (asignado) Toast(t('production.palletizing.assigningTag.tagAssigned'))
  return asignado
}

const exigirOrigen: Paso = async ({ erp, punto }) => {
  // Applies only to points without `UtilizarUIC`, while `pideOrigen` needs it, so a point never
  // meets both demands.
  if (punto.UtilizarUIC || !useParamRef('BloquearFinPaletSinDatosOrigen').value) return true
  const origen = await erp.readReply(() => callDatosOrigenPuntoPaletizadoRegistroActivoTiempos(punto.Id), {
    cancellable: true,
  })
  // A missing reply stops the finish too, but without this message, which would claim that data
  // are lacking when nobody knows.
  if (origen && !origen.Valor) Alert(t('production.palletizing.info.noOriginData'), t('common.alert'))
  return origen?.Valor
}

const calcularOrigenPorPedido: Paso = async ({ erp, linea, punto, pedido }) => {
  if (!linea.AsignarDatosOrigenPorPedido) return true
  const origen = await erp.readReply(
    () => callCalcularDatosOrigenPorPedidoFinPale(punto.Id, pedido?.IdLineaPedidoVenta ?? 0),
    { preloader: t('production.palletizing.getOriginData.preloaderText'), cancellable: true },
  )
  // Looks for a cancellation here, before the loop does, or the question below would still open
  // after the operator has cancelled.
  if (!origen || erp.isCancelled()) return false
  // Missing origins do not block by themselves: the operator may confirm and finish without them.
  return (
    origen.Valor ||
    confirm({
      title: t('production.palletizing.getOriginData.noOriginDataAlert.title'),
      text: t('production.palletizing.getOriginData.noOriginDataAlert.text'),
    })
  )
}

/**
 * The order counts. The computation comes last, so a finish that stops at an earlier step has not
 * asked the ERP for it.
 */
const PASOS = [elegirVariedad, asignarOrigen, asignarTag, exigirOrigen, calcularOrigenPorPedido]

/** Goes through the steps that point, line and parameters ask for. Gives whether the ERP has finished the pallet. */
export async function finalizarPale(fin: Fin) {
  const { erp, linea, punto, pedido, reload } = fin
  // The cancellation is checked after each step as well, since a step may give a truthy result
  // although the operator has cancelled meanwhile.
  for (const paso of PASOS) if (!(await paso(fin)) || erp.isCancelled()) return false

  const idUbicacion = punto.UbicacionPalesProducidos?.Id ?? 0
  const imprimir = useSettingRef('Paletizado.FinPale.ImprimirEtiqueta').value
  // Unlike most calls of the steps, this one is not marked as cancellable.
  const hecho = await erp.writeAction(
    () => callFinalizarPaleEnUbicacion(punto.Id, linea.Id, !!pedido, idUbicacion, imprimir),
    { preloader: t('production.palletizing.finishPale.preloaderText'), onRefused: toastRefusal, reload },
  )
  // The ERP's own message is shown only for a pallet with an order.
  if (hecho) Toast(pedido ? hecho.Mensaje : t('production.palletizing.info.finishPalletSuccess'))
  return !!hecho
}
