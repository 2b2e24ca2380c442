/*
 * Records the destrío of a dump as a pallet of its own, tied to the dump by a row in destrios.
 * Registering replaces: the former pallet and its row go first, then a new pallet is made from the
 * quantities sent. Sending zero for both only removes.
 */
import type { Datos } from '../../data'
import { articuloDe, paleDe, porId, quitar } from '../../packing/buscar'
import { cargar } from '../../packing/existencias'
import { crearPale } from '../../packing/pales'
import { comoUnidad } from '../../packing/respuestasPale'
import { FAMILIAS, PALETS, producto } from '../../packing/seeds/articulos'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import { aceptada, get, rechazar } from '../../route'
import { VOLCADO, volcadoDe } from './entradas'

export const DESTRIO = producto(41001, 'DESTR', 'Destrío para industria', 'Destrío', FAMILIAS.generica)

function eliminarDestrio(datos: Datos, idVolcado: number) {
  const destrio = datos.destrios.find(fila => fila.idVolcado === idVolcado)
  if (!destrio) return false
  // The pallet goes before the row because the row holds its id, and both must go so that no row
  // points at a removed pallet.
  quitar(datos.pales, paleDe(datos, destrio.idPale))
  quitar(datos.destrios, destrio)
  return true
}

export const rutasDestrio = [
  get('/api/Trazabilidad/Paletizado/EnvasePorDefectoDestrioXFamilia', ({ datos, numero }) => {
    const fila = datos.envasesDestrio.find(({ idFamilia }) => idFamilia === numero('idFamilia'))
    // A family without a row looks up id 0, and null goes out when no article is found.
    return aceptada(porId(datos.articulos, fila?.idEnvase ?? 0) ?? null)
  }),

  get(`${VOLCADO}/RegistrarDestrio`, ({ datos, numero }) => {
    // The lookups and the check for negatives come before eliminarDestrio, so a refused request
    // leaves the former pallet in place.
    const { Id: idVolcado } = volcadoDe(datos, numero('idColaVolcado'))
    const Envase = articuloDe(datos, numero('idEnvase'), 'Envase')
    const envases = numero('cantidadEnvases')
    const kilos = numero('cantidadProducto')
    if (envases < 0 || kilos < 0) rechazar('Las cantidades no pueden ser negativas.')

    const habia = eliminarDestrio(datos, idVolcado)
    // Only two zeros mean removal: 0 envases with 15 kg still makes a pallet.
    if (!envases && !kilos)
      return habia
        ? { Valor: true, Mensaje: 'Palé de destrío eliminado.' }
        : rechazar('Este volcado no tiene palé de destrío.')

    const pale = crearPale(datos, { Ubicacion: UBICACIONES.recepcion })
    cargar(datos, pale, PALETS.campo, [{ Producto: DESTRIO, Envase, Partida: null, envases, kilos }])
    datos.destrios.push({ idVolcado, idPale: pale.Id })
    return aceptada(comoUnidad(datos, pale))
  }),
]
