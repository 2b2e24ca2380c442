/*
 * Prepares and generates a pallet that belongs to no planned order. InicializarFrm must run first:
 * it takes point, line and leftover from the store and the props, and starts the proposals for the
 * form, which arrive in the background. `generate` then validates the form, checks the point with
 * the ERP and sends the request, all within one operation. The form is not emptied in between,
 * which is how choices pass from one pallet to the next.
 */
import type { FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { Partida } from '@tillora/common/traceability/partida'
import { VerificarExistePartidaActivaParaFamilia } from '@tillora/common/traceability/partidaActiva'
import { TipoArticulo } from '@tillora/common/enums'
import { useParamValues } from '@tillora/params'
import { shallowRef } from 'vue'
import { toastRefusal, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerArticulos, callObtenerMarcas } from '@/js/services/traceability/articulos'
import { callGenerarPaleSinAsociarAPedidoPlanificado } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callFamiliasArticuloXFincaCultivoActivo } from '@/js/services/traceability/procedimientos/maestros'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { isStillEnCurso } from '../readPaleEnCurso'
import { useEnvasadoForm } from '@/components/common/packaging/useEnvasadoForm'

export interface NewPaleProps {
  partidasActivas?: Partida[] | null
  /** What the ERP calls in progress at the point although no card shows it. */
  leftover?: PaleConfeccionado
  /** The host's own calls, so that none of its pallet operations starts while this one is open. */
  erp?: ErpCall
}

/** A pallet without planned order at the store's point. The choices carry over from one to the next. */
export function useNewPale(props: NewPaleProps) {
  const store = useTraceabilityStore()
  const { EnvasadoPorDefectoPaletRecoleccion, EnvasadoPorDefectoMarca } = useParamValues()
  const erp = props.erp ?? useErpCall()
  const form = useEnvasadoForm()
  const punto = shallowRef<PuntoPaletizado | null>(null)
  const linea = shallowRef<LineaProduccion | null>(null)
  // Held apart from the props, so that `generate` compares the point with what was known when the
  // form was opened.
  let leftover: PaleConfeccionado | undefined

  /** A default that comes late gives way to what the user has chosen meanwhile. */
  async function propose(
    field: 'Familia' | 'Pale' | 'Marca',
    search: () => Promise<FamiliaArticulo[] | null | undefined>,
  ) {
    // Both are noted before the search starts, because line and field may change while it runs.
    const [ofLinea, previous] = [linea.value, form.values[field]]
    const [first] = (await search()) ?? []
    // Three things must hold: something was found, the line is the same, and the field still has
    // its earlier value. If the user picks a pallet type while the default is being fetched, the
    // third fails and the pick stays.
    if (first && linea.value === ofLinea && form.values[field] === previous) form.choose(field, first)
  }

  // The searches run side by side and nobody waits for them, so the form can be used at once and a
  // slow default does not hold up the others.
  function proposeFincaDefaults(idFinca: number) {
    const silent = { background: true }
    const codigoArticulo = EnvasadoPorDefectoPaletRecoleccion.value
    const codigoMarca = EnvasadoPorDefectoMarca.value
    void propose('Familia', () => erp.read(() => callFamiliasArticuloXFincaCultivoActivo(idFinca), silent))
    // A parameter without a code starts no search, and the field keeps what it had.
    if (codigoArticulo)
      void propose('Pale', () =>
        erp.readAction(
          () => callObtenerArticulos({ tipoArticulo: TipoArticulo.Palet, codigoArticulo }),
          silent,
        ),
      )
    if (codigoMarca)
      void propose('Marca', () => erp.readAction(() => callObtenerMarcas({ codigoMarca }), silent))
  }

  function InicializarFrm() {
    // Point and line are taken over here, so a later selection in the store does not redirect a
    // pallet that is being prepared.
    punto.value = store.puntoDePaletizadoSeleccionado
    linea.value = store.lineaDeProduccionSeleccionada
    leftover = props.leftover // Not a later one: that may come of a request without a reply.
    const familia = store.familiaArticuloSeleccionada
    // The family selected in the store is proposed just for a line without a related finca;
    // otherwise the family comes from the search by finca.
    if (linea.value?.Id_FincaRelacionada) proposeFincaDefaults(linea.value.Id_FincaRelacionada)
    else if (familia) form.proposeFamilia(familia as FamiliaArticulo)
  }

  /** Whether the ERP has generated it. */
  async function generate() {
    // The quantity is awaited before validation, since `validate` gives the packaging as it stands
    // at that moment.
    const envasado = (await form.hasQuantity()) && form.validate()
    if (!envasado) return false
    const [idPunto, idLinea] = [punto.value?.Id, linea.value?.Id]
    // An Id of 0 counts as missing too, and the user is told before any request goes out.
    if (!idPunto || !idLinea) {
      BkNotification.Failure(t('production.palletizing.info.needToSelectLineAndPalletizingPoint'))
      return false
    }

    const { Articulo, Pale, Envase, Marca, EnvasesPorPale } = envasado
    // Runs as one operation: the check of the point comes before the writing, and leaving early
    // gives undefined, which ends as false below.
    const work = async (steps: ErpSteps) => {
      // The last request may have had no answer.
      if (!(await isStillEnCurso(steps, idPunto, leftover))) return
      // A family without an active batch gives a notice and no more; the pallet is generated all
      // the same.
      if (!VerificarExistePartidaActivaParaFamilia(props.partidasActivas, form.familia()))
        BkNotification.Toast(t('production.newPallet.validation.noActiveBatchesDumpedToastText'), 3000)
      return steps.writeAction(
        () =>
          callGenerarPaleSinAsociarAPedidoPlanificado(
            idPunto,
            idLinea,
            Pale.Id,
            Envase.Id,
            EnvasesPorPale,
            Marca?.Id ?? 0,
            Articulo.Id,
          ),
        {
          preloader: t('production.newPallet.confirm.preloaderText'),
          onRefused(refusal) {
            toastRefusal(refusal)
            BkNotification.Failure(t('production.newPallet.confirm.errorToastText'), 3000)
          },
        },
      )
    }
    // Made before the request, as the text names the operation and is also the message of success.
    const what = t('production.newPallet.at', { product: Articulo.Nombre, point: punto.value?.Nombre })
    const isGenerated = !!(await erp.operation(work, { what }))
    if (isGenerated) BkNotification.Toast(what)
    return isGenerated
  }

  return { form, punto, linea, InicializarFrm, generate }
}
