/*
 * Finishes the pallet at a palletizing point through one of two ERP calls, one for an ordinary
 * pallet and one for a reopened pallet. FinalizarPaleEnPuntoDePaletizado is the way in: it checks
 * the point, reads its state from the book and picks the path. An ordinary finish is noted in the
 * book before it is sent, and a verdict clears the note; without a reply, the next finish first
 * asks the operator what became of it. After a success the panels reload and the point is let go.
 */
import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { FinSinConfirmar, PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFinalizarPaleConInformacionDeExistencias,
  callFinalizarPaleRetrabajoConInformacionDeExistencias,
} from '@/js/services/traceability/paletizado/finPale'
import { confirmarPalesReservados, PALES_RESERVADOS } from '../preguntas'
import { puntoSubject } from '../puntoSubject'
import {
  anotarFin,
  darPorHecho,
  finDe,
  olvidarFin,
  puestoDe,
  terminarRetrabajo,
  type Puesto,
} from './libro/libro'
import { cuadraConCapacidad, esMixta } from './libro/mercancia'
import { preguntarPorElFin } from './preguntarPorElFin'
import type { Envasado } from './useEnvasado'
import type { Multipunto } from './useMultipunto'

const { Failure, Toast } = BkNotification

/**
 * Drops null, undefined and empty parts, so a reply without a NumeroSerie leaves the plain text
 * with no trailing space.
 */
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

/** Having the ERP make a point's pallet, or make a reopened one again. */
export function useFinDePale(pagina: Multipunto, envasado: Envasado) {
  const { libro, paneles } = pagina
  const erp = useErpCall({
    subject: () => pagina.puestos.map(({ punto }) => puntoSubject(punto)),
    reload: reloadPanels,
  })

  /** Without a verdict, the latest pallets show whether the pallet is there. */
  function reloadPanels() {
    paneles()?.cargarPales()
    paneles()?.cargarPartidas()
  }

  function showMade(punto: PuntoPaletizado) {
    reloadPanels() // First: the latest pallets are asked for the selected point.
    pagina.soltar(punto)
  }

  async function FinalizarPaleComunEnPuntoPaletizado(puesto: Puesto, verificarReservas = true) {
    const { punto, pedido } = puesto
    const tipoPale = puesto.envasado?.Pale
    if (!tipoPale) return envasado.pedirEnvasado(punto, t('production.multipoint.needsPalletType'))
    // Only an explicit false forbids a mixed pallet; a point whose AdmiteMixtos is null or
    // undefined passes.
    if (punto.AdmiteMixtos === false && esMixta(puesto.mercancia))
      return Failure(t('NoEsPosibleFinalizarPaleMixto'))

    // Taken once, outside call, so that the note, the request and darPorHecho speak of the same
    // finish although an await lies between them.
    const fin = finDe(puesto)
    function call() {
      anotarFin(libro, fin) // Beforehand: the app may be closed before the answer comes.
      return callFinalizarPaleConInformacionDeExistencias(
        punto.Id,
        tipoPale!.Id,
        pedido?.IdPedidoVenta ?? 0,
        fin.IdLineaPedidoVenta,
        fin.Mercancia,
        verificarReservas && !!pedido,
      )
    }
    const respuesta = await pagina.pendiente(
      erp.writeReply(call, {
        subject: puntoSubject(punto),
        preloader: `${t('GenerandoNuevoPale')}...`,
        backText: NOT_CANCELLABLE,
      }),
    )
    // No reply is no verdict: neither darPorHecho nor olvidarFin runs, so the note stays for
    // aclararFinAnterior to settle.
    if (!respuesta) return
    if (respuesta.Valor) {
      darPorHecho(libro, fin)
      Toast(joined(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(respuesta)?.NumeroSerie))
      return showMade(punto)
    }
    // The ERP refused, so there is no finish left to clear up; if the note stayed, the next
    // attempt would ask about it.
    olvidarFin(libro, punto)
    if (respuesta.Codigo !== PALES_RESERVADOS)
      Failure(joined(t('NoEsPosibleFinalizarElPale'), respuesta.Mensaje))
    else if (await confirmarPalesReservados(respuesta.Mensaje))
      await FinalizarPaleComunEnPuntoPaletizado(puesto, false) // The pallet that was asked about, not what came since.
  }

  async function FinalizarPaleRetrabajadoEnPuntoDePaletizado(puesto: Puesto, pale: PaleEnRetrabajo) {
    const { punto } = puesto
    const { Mercancia } = finDe(puesto)
    // With a capacity of 12.5, 10 containers and 125 kilos match and give false; 10 containers and
    // 120 kilos do not, and give true.
    const porKilos = !cuadraConCapacidad(puesto.totales, puesto.capacidad)
    function endRework(sent: typeof Mercancia) {
      terminarRetrabajo(libro, punto, sent)
      // restaurarEnvasado keeps the packaging while the point has a paleEnRetrabajo, so it has to
      // come after terminarRetrabajo.
      envasado.restaurarEnvasado(punto)
      showMade(punto)
    }
    const respuesta = await pagina.pendiente(
      erp.writeAction(
        () => callFinalizarPaleRetrabajoConInformacionDeExistencias(punto.Id, pale.Id, Mercancia, porKilos),
        {
          subject: puntoSubject(punto),
          preloader: t('production.multipoint.finishingRework'),
          backText: NOT_CANCELLABLE,
          onRefused: ({ Mensaje }) => Failure(joined(t('NoEspobleFinalizarPaleRetrabajo'), Mensaje)),
          askBeforeRepeat: { key: `retrabajo:${pale.Id}`, sent: Mercancia, onAlreadyDone: endRework },
        },
      ),
    )
    if (!respuesta) return
    endRework(Mercancia)
    Toast(joined(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(respuesta)?.NumeroSerie))
  }

  // 'otherWay' sends what the point holds now, 'again' sends just the goods noted in fin, and
  // 'done' sends nothing and settles the note. With no such answer the note stays for the next
  // attempt.
  async function aclararFinAnterior(puesto: Puesto, fin: FinSinConfirmar) {
    const eleccion = await preguntarPorElFin(puesto, fin)
    if (eleccion === 'otherWay') await FinalizarPaleComunEnPuntoPaletizado(puesto)
    if (eleccion === 'again')
      await FinalizarPaleComunEnPuntoPaletizado({ ...puesto, mercancia: fin.Mercancia })
    if (eleccion !== 'done') return
    darPorHecho(libro, fin)
    showMade(puesto.punto)
  }

  async function FinalizarPaleEnPuntoDePaletizado(punto: PuntoPaletizado) {
    if (pagina.edicion || !pagina.seleccionar(punto) || pagina.isAwaitingFin(punto)) return
    const puesto = puestoDe(libro, punto)
    if (!puesto.envasado) return envasado.pedirEnvasado(punto, t('EsNecesarioEstablecerElTipoEnvasado'))
    if (!puesto.mercancia.length) return Failure(t('ElPaleNoContieneExistencias'))
    // Rework branches off before the check for an unconfirmed finish, because its call has a
    // repeat question of its own, keyed by the pallet.
    if (puesto.paleEnRetrabajo)
      return FinalizarPaleRetrabajadoEnPuntoDePaletizado(puesto, puesto.paleEnRetrabajo)
    if (puesto.sinConfirmar) return aclararFinAnterior(puesto, puesto.sinConfirmar)
    await FinalizarPaleComunEnPuntoPaletizado(puesto)
  }

  return { FinalizarPaleEnPuntoDePaletizado }
}
