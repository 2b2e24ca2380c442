import type { Articulo } from '@tillora/common/traceability/articulo'
import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import type { SaveOrigenes } from '@/components/production/traceability/origin/useOrigenes'
import { isStillEnCurso, readPaleEnCurso } from '@/components/production/traceability/readPaleEnCurso'
import { reasonOf, toastConnectionFailed, toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import {
  callCalcularDatosOrigenPorPedidoFinPale,
  callDatosOrigenPuntoPaletizadoRegistroActivoTiempos,
  callUpdateOriginDataOfAssignedBoxXSerialNumber,
} from '@/js/services/traceability/paletizado/datosOrigen'
import { callCambiarTipoEnvasadoXPuntoPaletizado } from '@/js/services/traceability/paletizado/envasado'
import { callFinalizarPaleEnUbicacion } from '@/js/services/traceability/paletizado/finPale'
import { callAsignarTagNFCPorPale } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import {
  callArticuloTieneFamiliaGenericaSinFormulacion,
  callListaArticulosPrevistosFamiliaGenericaPedido,
} from '@/js/services/traceability/procedimientos/paletizado'
import { nameOf, type PaleEnCurso } from '../work'
import { readEnvasadoEnUso } from './readEnvasadoEnUso'

/** The popups that a finish may wait for. Each gives undefined when it is closed without an answer. */
export interface FinishQuestions {
  variedad: (articulos: Articulo[]) => Promise<Articulo | undefined>
  /** Gives the pallet that it showed, once its origins are saved. */
  origen: (pale: PaleEnCurso, save: SaveOrigenes) => Promise<PaleConfeccionado | undefined>
  tag: (pale: PaleEnCurso) => Promise<string | number | undefined>
}

interface Finish extends PaleEnCurso {
  erp: ErpSteps
  ask: FinishQuestions
  reload: () => unknown
  /** When the pallet was read again, unless something was asked since. */
  checkedAt?: number
}

/** Gives whether the finish goes on. One that does not apply lets it. */
type Step = (finish: Finish) => Promise<unknown>

/** So long a pallet that was read again counts as still in progress: a part that the ERP is slow with takes longer. */
const STAYS_EN_CURSO_MS = 5_000

const { Alert, Failure, Toast } = BkNotification

const takesVariedad = ({ pedido }: Finish) =>
  !!pedido && useParamRef('ActualizarConfeccionPrevistaFamiliaGenericaPedido').value

const asksForOrigen = (finish: Finish) =>
  finish.punto.AsignacionManualDatosOrigenCajas && finish.punto.UtilizarUIC && !takesVariedad(finish)

const checkPale: Step = async finish => {
  if (finish.checkedAt && Date.now() - finish.checkedAt < STAYS_EN_CURSO_MS) return true
  const preloader = t('production.palletizing.finishPale.preloaderText')
  const isSame = await isStillEnCurso(finish.erp, finish.punto.Id, finish.entry, { preloader })
  if (isSame) finish.checkedAt = Date.now()
  return isSame
}

/** While a question is open, another tablet may finish the pallet. */
function answerTo<Answer>(finish: Finish, question: () => Promise<Answer>) {
  finish.checkedAt = undefined
  return finish.erp.ask(question)
}

/** "Editar" may have given the pallet its variety already, though as a packed product and not as the dumped one. */
function chosenFirst(volcados: Articulo[], { Articulo: chosen }: PaleEnCurso['envasado']) {
  const first =
    volcados.find(({ Id }) => Id === chosen?.Id) ??
    volcados.find(({ Familia }) => Familia && Familia.Id === chosen?.Familia?.Id)
  return first ? [first, ...volcados.filter(other => other !== first)] : volcados
}

const chooseVariedad: Step = async finish => {
  const { erp, punto, pedido, ask, reload } = finish
  if (!pedido || !takesVariedad(finish)) return true

  const id = pedido.IdLineaPedidoVenta
  const waiting = {
    preloader: t('production.palletizing.finishWithChangeOfVariety.preloaderText'),
    cancellable: true,
  }
  const generic = await erp.read(() => callArticuloTieneFamiliaGenericaSinFormulacion(id), waiting)
  if (!generic?.length) return !!generic
  const volcados = await erp.read(() => callListaArticulosPrevistosFamiliaGenericaPedido(id), waiting)
  if (!volcados) return false
  if (!volcados.length)
    return Alert(t('production.palletizing.finishWithChangeOfVariety.noArticlesDumped'), t('common.error'))
  if (volcados.length === 1) return true

  const variedad = await answerTo(finish, () => ask.variedad(chosenFirst(volcados, finish.envasado)))
  if (!variedad) return false
  const now = await readEnvasadoEnUso(erp, finish, waiting)
  if (!now) return false
  finish.checkedAt = Date.now()
  // A reopened pallet may be listed only among the planned orders, and is still the one that was read.
  const envasado = now.envasado ?? (finish.entry && finish.envasado)
  if (!envasado) return Failure(t('production.palletizing.assigningTag.noPalletStarted'))
  const { Pale, Envase, Marca, EnvasesPorPale } = envasado
  const changed = await erp.writeAction(
    () =>
      callCambiarTipoEnvasadoXPuntoPaletizado(
        punto.Id,
        Pale.Id,
        Envase.Id,
        variedad.Id,
        Marca?.Id ?? 0,
        EnvasesPorPale,
      ),
    {
      what: t('production.palletizing.works.variety', { pallet: nameOf(finish), name: variedad.Nombre }),
      preloader: t('production.palletizing.changePackagingType.preloaderText'),
      onRefused: refusal =>
        Alert(
          `${t('production.palletizing.changePackagingType.error')}\n\n${reasonOf(refusal)}`,
          t('common.error'),
        ),
    },
  )
  if (changed) reload() // The card must show the change even if the finish ends at a later step.
  return changed
}

const assignOrigen: Step = async finish => {
  if (!asksForOrigen(finish)) return true
  const save: SaveOrigenes = async (origenes, { Id_NumeroSerie, NumeroSerie: pallet }) => {
    const saved = await finish.erp.writeAction(
      () => callUpdateOriginDataOfAssignedBoxXSerialNumber(origenes, Id_NumeroSerie),
      {
        what: t('production.palletizing.works.origin', { pallet }),
        preloader: t('production.assignOriginData.update.preloaderText'),
        onRefused: refusal =>
          Failure(`${t('production.assignOriginData.update.errorToastText')} ${reasonOf(refusal)}`),
        tellFailure: toastConnectionFailed,
      },
    )
    if (saved) Toast(t('production.assignOriginData.update.successToastText'))
    return !!saved
  }
  const entry = await answerTo(finish, () => finish.ask.origen(finish, save))
  if (entry) finish.entry = entry
  return entry
}

const assignTag: Step = async finish => {
  const { erp, punto, reopened, ask } = finish
  if (!punto.AsignarTagNFC || reopened || asksForOrigen(finish)) return true
  const tag = await answerTo(finish, () => ask.tag(finish))
  if (tag === undefined || !(await checkPale(finish))) return false

  if (!finish.entry) {
    const pales = await erp.readReply(() => callObtenerUltimosPalesConfeccionadosYEnConfeccion(punto.Id, 0))
    if (!pales) return false
    if (pales.Valor) return Failure(t('production.palletizing.assigningTag.noPalletStarted'))
    // Without the pallet's id the ERP judges the tag by itself.
    Alert(t('production.palletizing.assigningTag.cannotGetStartedPallet'), t('common.error'))
  }
  const assigned = await erp.writeAction(() => callAsignarTagNFCPorPale(tag, finish.entry?.Id_NumeroSerie), {
    what: t('production.palletizing.works.tag', { pallet: nameOf(finish) }),
    preloader: t('production.palletizing.assigningTag.preloaderText'),
    onRefused: toastRefusal,
  })
  if (assigned) Toast(t('production.palletizing.assigningTag.tagAssigned'))
  return assigned
}

const requireOrigen: Step = async ({ erp, punto }) => {
  if (punto.UtilizarUIC || !useParamRef('BloquearFinPaletSinDatosOrigen').value) return true
  const origen = await erp.readReply(() => callDatosOrigenPuntoPaletizadoRegistroActivoTiempos(punto.Id), {
    cancellable: true,
  })
  if (origen && !origen.Valor) Alert(t('production.palletizing.info.noOriginData'), t('common.alert'))
  return origen?.Valor
}

/** The ERP also stores what it computes, and so this counts as a write. */
const computeOrigenByPedido: Step = async finish => {
  const { erp, linea, punto, pedido } = finish
  if (!linea.AsignarDatosOrigenPorPedido) return true
  const origen = await erp.writeReply(
    () => callCalcularDatosOrigenPorPedidoFinPale(punto.Id, pedido?.IdLineaPedidoVenta ?? 0),
    { preloader: t('production.palletizing.getOriginData.preloaderText') },
  )
  return (
    origen &&
    (origen.Valor ||
      answerTo(finish, () =>
        confirm({
          title: t('production.palletizing.getOriginData.noOriginDataAlert.title'),
          text: t('production.palletizing.getOriginData.noOriginDataAlert.text'),
        }),
      ))
  )
}

const STEPS = [chooseVariedad, assignOrigen, assignTag, requireOrigen, computeOrigenByPedido, checkPale]

/** After no reply. Undefined when the ERP does not tell. */
async function isMade({ erp, punto, entry }: Finish) {
  const now = entry && (await readPaleEnCurso(erp, punto.Id, { background: true, mayBeNone: false }))
  return now === undefined ? undefined : now?.Id_NumeroSerie !== entry?.Id_NumeroSerie
}

/** Goes through the steps that point, line and parameters ask for. Gives the pallet that the ERP has finished. */
export async function finishPale(finish: Finish) {
  const { erp, linea, punto, pedido } = finish
  for (const step of STEPS) if (!(await step(finish))) return

  const idUbicacion = punto.UbicacionPalesProducidos?.Id ?? 0
  const print = useSettingRef('Paletizado.FinPale.ImprimirEtiqueta').value
  const done = await erp.writeAction(
    () => callFinalizarPaleEnUbicacion(punto.Id, linea.Id, !!pedido, idUbicacion, print),
    {
      preloader: t('production.palletizing.finishPale.preloaderText'),
      onRefused: toastRefusal,
      look: () => isMade(finish),
    },
  )
  return done && { Mensaje: done.Mensaje, entry: finish.entry }
}
