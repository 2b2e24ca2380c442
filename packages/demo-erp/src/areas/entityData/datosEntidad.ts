/*
 * Serves the attachments and the complementary data of an entity, which the query names by
 * tipoEntidad and idEntidad. Both lookups share one test over the stored rows, while the files
 * route finds its drawing by file name alone.
 */
import type { DatoAdjunto, DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import { ARCHIVOS } from './archivos'
import { aceptada, get, open, type Peticion } from '../../route'

/**
 * Curried, so that one request yields a row test that both filter and find can take.
 */
const esDe =
  ({ query, numero }: Peticion) =>
  ({ tipoEntidad, idEntidad }: { tipoEntidad: string; idEntidad: number }) =>
    tipoEntidad === query.tipoEntidad && idEntidad === numero('idEntidad')

export const rutasDatosEntidad = [
  get('/api/comun/DatosAdjuntosEntidad', peticion =>
    aceptada<DatoAdjunto[]>(
      peticion.datos.adjuntos.filter(esDe(peticion)).map(({ tipoEntidad, idEntidad, ...adjunto }) => adjunto),
    ),
  ),

  open(
    get('/files/adjuntos/*', ({ url }) => {
      // Decoded after the split: montaje%20del%20pal%C3%A9.png becomes "montaje del palé.png",
      // which is the key in the map.
      const nombre = decodeURIComponent(url.pathname.split('/').at(-1)!)
      const contenido = ARCHIVOS.get(nombre)?.()
      if (!contenido) return new Response(null, { status: 404 })
      const tipo = nombre.endsWith('.pdf') ? 'application/pdf' : 'image/png'
      return new Response(contenido, { headers: { 'Content-Type': tipo } })
    }),
  ),

  get('/api/Global/DatosComplementariosEntidad', peticion => {
    const { datos, query } = peticion
    // An entity with no stored row still gets the definitions of its type, with a null Valor.
    const valores = datos.valoresComplementarios.find(esDe(peticion))?.porCodigo
    return aceptada<DatoComplementario[]>(
      datos.definicionesComplementarias
        .filter(({ tipoEntidad }) => tipoEntidad === query.tipoEntidad)
        .map(({ tipoEntidad, ListaValoresParaSeleccion, ...dato }) => ({
          ...dato,
          Valor: valores?.[dato.Codigo] ?? null,
          ...(query.cargarListaValoresParaSeleccion === 'true' && { ListaValoresParaSeleccion }),
        })),
    )
  }),
]
