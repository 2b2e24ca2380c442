import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { FinSinConfirmar, PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { watch } from 'vue'
import { alertConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFinalizarPaleConInformacionDeExistencias,
  callFinalizarPaleRetrabajoConInformacionDeExistencias,
} from '@/js/services/traceability/paletizado/finPale'
import { confirmarPalesReservados, PALES_RESERVADOS } from '../preguntas'
import { duranteElFin, esperaUnFin, palesHechos } from './finesEnCurso'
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

type PaleHecho = Respuesta<UnidadContenedora>

const avisar = (...partes: (string | null | undefined)[]) =>
  BkNotification.Toast(partes.filter(Boolean).join(' '))

/** Having the ERP make a point's pallet, or make a reopened one again. */
export function useFinDePale(pagina: Multipunto, envasado: Envasado) {
  const { libro, paneles } = pagina
  const erp = useErpCall()

  /** Gives the ERP's verdict, if any came. Without one, the latest pallets show whether the pallet is there. */
  const enviar = (punto: PuntoPaletizado, call: () => Promise<PaleHecho>, preloader: string, fallo: string) =>
    duranteElFin(punto, async () => {
      let rechazo: PaleHecho | undefined
      const envio = erp.writeAction(call, {
        preloader,
        backText: NOT_CANCELLABLE,
        onRefused: respuesta => (rechazo = respuesta),
        tellFailure: () => (alertConnectionFailed(), avisar(fallo)),
        reload: () => void paneles()?.cargarPales(),
      })
      return (await pagina.pendiente(envio)) ?? rechazo
    })

  // At once: the latest pallets are asked for the selected point, which is then let go.
  watch(palesHechos, () => (paneles()?.cargarPales(), paneles()?.cargarPartidas()), { flush: 'sync' })

  function mostrarHecho(punto: PuntoPaletizado) {
    palesHechos.value++
    pagina.soltar(punto)
  }

  async function FinalizarPaleComunEnPuntoPaletizado(puesto: Puesto, verificarReservas = true) {
    const { punto, pedido } = puesto
    const tipoPale = puesto.envasado?.Pale
    if (!tipoPale) return envasado.pedirEnvasado(punto, t('production.multipoint.needsPalletType'))
    if (punto.AdmiteMixtos === false && esMixta(puesto.mercancia))
      return avisar(t('NoEsPosibleFinalizarPaleMixto'))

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
    const respuesta = await enviar(
      punto,
      call,
      `${t('GenerandoNuevoPale')}...`,
      t('NoEsPosibleFinalizarElPale'),
    )
    if (!respuesta) return
    if (respuesta.Valor) {
      darPorHecho(libro, fin)
      avisar(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(respuesta)?.NumeroSerie)
      return mostrarHecho(punto)
    }
    olvidarFin(libro, punto)
    if (respuesta.Codigo !== PALES_RESERVADOS) avisar(t('NoEsPosibleFinalizarElPale'), respuesta.Mensaje)
    else if (await confirmarPalesReservados(respuesta.Mensaje))
      await FinalizarPaleComunEnPuntoPaletizado(puesto, false) // The pallet that was asked about, not what came since.
  }

  async function FinalizarPaleRetrabajadoEnPuntoDePaletizado(puesto: Puesto, pale: PaleEnRetrabajo) {
    const { punto } = puesto
    const { Mercancia } = finDe(puesto)
    const porKilos = !cuadraConCapacidad(puesto.totales, puesto.capacidad)
    const respuesta = await enviar(
      punto,
      () => callFinalizarPaleRetrabajoConInformacionDeExistencias(punto.Id, pale.Id, Mercancia, porKilos),
      t('production.multipoint.finishingRework'),
      t('NoEspobleFinalizarPaleRetrabajo'),
    )
    if (!respuesta) return
    if (!respuesta.Valor) return avisar(t('NoEspobleFinalizarPaleRetrabajo'), respuesta.Mensaje)
    terminarRetrabajo(libro, punto, Mercancia)
    envasado.restaurarEnvasado(punto)
    avisar(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(respuesta)?.NumeroSerie)
    mostrarHecho(punto)
  }

  async function aclararFinAnterior(puesto: Puesto, fin: FinSinConfirmar) {
    const eleccion = await preguntarPorElFin(puesto, fin)
    if (eleccion === 'todo') await FinalizarPaleComunEnPuntoPaletizado(puesto)
    if (eleccion === 'lo mismo')
      await FinalizarPaleComunEnPuntoPaletizado({ ...puesto, mercancia: fin.Mercancia })
    if (eleccion !== 'hecho') return
    darPorHecho(libro, fin)
    mostrarHecho(puesto.punto)
  }

  async function FinalizarPaleEnPuntoDePaletizado(punto: PuntoPaletizado) {
    if (pagina.edicion || esperaUnFin(punto) || !pagina.seleccionar(punto)) return
    const puesto = puestoDe(libro, punto)
    if (!puesto.envasado) return envasado.pedirEnvasado(punto, t('EsNecesarioEstablecerElTipoEnvasado'))
    if (!puesto.mercancia.length) return avisar(t('ElPaleNoContieneExistencias'))
    if (puesto.paleEnRetrabajo)
      return FinalizarPaleRetrabajadoEnPuntoDePaletizado(puesto, puesto.paleEnRetrabajo)
    if (puesto.sinConfirmar) return aclararFinAnterior(puesto, puesto.sinConfirmar)
    await FinalizarPaleComunEnPuntoPaletizado(puesto)
  }

  return { FinalizarPaleEnPuntoDePaletizado }
}
