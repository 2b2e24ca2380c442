/*
 * Fills the area with its starting data: two lines with dump points, open orders, and fruit that
 * is partly on pallets and partly dumped or recovered. Dumps and recoveries are made through
 * volcarEn and recuperar, the same functions the routes use, so stock and history agree; only
 * their times are then moved back. Lines and partidas must be in the store before that starts.
 */
import { TipoComponentePersonalizacion } from '@tillora/common/personalizacion'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { Datos } from '../../data'
import { partidaDe, siguienteId } from '../../packing/buscar'
import { ahora, enDias, hoyHaceMinutos } from '../../packing/fechas'
import { anadirMercancias, type Toma } from '../../packing/mercancias'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { ENVASES, FAMILIAS, PRODUCTOS } from '../../packing/seeds/articulos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { ENVASADOS } from '../../packing/seeds/confecciones'
import { linea, punto, volcador } from '../../packing/seeds/lineas'
import { partida, recibir } from '../../packing/seeds/partidas'
import type { Pale } from '../../packing/tipos'
import { DESTRIO } from './destrio'
import { recuperar } from './recuperacion'
import { volcarEn } from './volcado'

const { laneLateCampo, navelinaCampo, limonCampo } = PRODUCTOS

/** Each point carries a short record of its line. */
function conPuntos(completa: LineaProduccion) {
  const { Id, Codigo, Nombre, DescripcionCorta, PuntosDeVolcado } = completa
  // The short record leaves out the points, so a point doesn't carry the whole line with all its
  // points again.
  const corta = { Id, Codigo, Nombre, DescripcionCorta } as LineaProduccion
  return {
    ...completa,
    PuntosDeVolcado: PuntosDeVolcado?.map(punto => ({ ...punto, LineaProduccion: corta })),
  }
}

function sembrarLineas(datos: Datos) {
  // Points 411 and 412 get this flag; 413 goes without it.
  const conEnlaces = (Id: number, nombre: string) => ({
    ...volcador(Id, nombre, true),
    PermitirAsignarElementoProduccionAPP: true,
  })
  // The first line makes no lotes and the second does, so both ways of dumping can be seen. Only
  // dumps at point 419 get a Lote.
  datos.lineas.push(
    conPuntos(
      linea(41, 'Tría y selección', 'Tría', {
        PuntosDeVolcado: [
          conEnlaces(411, 'Volcador de cajones'),
          conEnlaces(412, 'Volcador de palots'),
          volcador(413, 'Volcado a mano'),
        ],
        PuntosDePaletizado: [punto(411, 'Mesa de primera'), punto(412, 'Mesa de segunda')],
      }),
    ),
    conPuntos(
      linea(141, 'Lavado y encerado', 'Lavado', {
        GenerarLotesEnVolcado: true,
        PuntosDeVolcado: [volcador(419, 'Balsa de lavado')],
      }),
    ),
  )
  datos.salidas.push(
    ...['Fruta gruesa', 'Fruta mediana', 'Fruta menuda'].map((Nombre, i) => ({
      Id: 411 + i, // Palletizing points have the same ids.
      Codigo: `S${i + 1}`,
      Nombre,
      DescripcionCorta: `Salida ${i + 1}`,
      idLinea: 41,
    })),
  )
  // With tipo 1, element 411 is the output 'Fruta gruesa'. The type is what tells it from 'Mesa de
  // primera', which has the same id.
  datos.enlacesPuntoVolcado.push({
    Id: siguienteId(datos),
    idPuntoVolcado: 411,
    tipo: 1,
    idElemento: 411,
    FechaInicio: ahora(),
  })
}

function sembrarPedidos(datos: Datos) {
  const FechaSalida = enDias(0, '20:00')
  const naranjas = crearPedido(datos, CLIENTES.midi, { FechaSalida, Referencia: 'TRIA-204' })
  anadirLinea(datos, naranjas, ENVASADOS.laneLate, 4)
  anadirLinea(datos, naranjas, ENVASADOS.navelina, 2)
  anadirLinea(
    datos,
    crearPedido(datos, CLIENTES.duart, { FechaSalida, Referencia: 'TRIA-311' }),
    ENVASADOS.limon,
    3,
  )
}

function sembrarFruta(datos: Datos) {
  const articulos = [laneLateCampo, navelinaCampo, limonCampo, laneLateCampo, navelinaCampo, limonCampo]
  // The six partidas, 4101 to 4106, repeat three articles, so 4101 and 4104 hold the same fruit.
  // This gives the check for earlier partidas something to find.
  datos.partidas.push(...articulos.map((articulo, i) => partida(4101 + i, articulo)))
  // Partidas are looked up by Id, which is the number less 1000: 4101 has Id 3101. They must
  // already be in the store.
  const numerada = (numero: number) => partidaDe(datos, numero - 1000)
  const origenes = (...numeros: number[]) =>
    numeros.map(numero => ({ Id: siguienteId(datos), Partida: numerada(numero) }))

  function anadir(pale: Pale, numero: number, envases: number, kilos: number) {
    const Partida = numerada(numero)
    anadirMercancias(datos, pale, [
      { Producto: Partida.Articulo!, Envase: ENVASES.cajon, Partida, envases, kilos },
    ])
  }

  function volcar(idPunto: number, pale: Pale, minutos: number, toma?: Toma) {
    // Only the first dump is returned and re-dated, which suits the calls below, as each dumps a
    // pallet received with a single partida. The time is set after volcarEn has given out any
    // lote.
    const [volcado] = volcarEn(datos, idPunto, pale, toma)
    return Object.assign(volcado!, { FechaInicio: hoyHaceMinutos(minutos) })
  }

  recibir(datos, '41501', 4101, 36, '41001')
  // This pallet has its origins emptied, so there is one that names none.
  recibir(datos, '41502', 4101, 24).DatosOrigen = []
  const mixto = recibir(datos, '41503', 4102, 20, '41002')
  anadir(mixto, 4103, 10, 200)
  mixto.DatosOrigen = origenes(4102, 4103)
  // These leftovers put three partidas on one pallet, so dumping by partida takes just a part of
  // it.
  const restos = recibir(datos, '41504', 4102, 6)
  anadir(restos, 4106, 8, 156)
  anadir(restos, 4103, 5, 92.5)

  for (const idPunto of [411, 413]) {
    // The step of 10 keeps the two points' series apart: the second pallet is 41512 at point 411
    // and 41532 at 413.
    const serie = (n: number) => `${41500 + (idPunto - 410) * 10 + n}`
    const primero = recibir(datos, serie(1), 4104, 36)
    primero.DatosOrigen = origenes(4104)
    const volcado = volcar(idPunto, primero, 95)
    // A copy of the first dump with idPale 0 stands for goods dumped without a pallet; recovering
    // it sends them to the reception. It needs its own Id and its own pedidos array, so that the
    // two dumps don't share either.
    datos.volcados.push({
      ...volcado,
      Id: siguienteId(datos),
      idPale: 0,
      envases: 12,
      kilos: 234,
      FechaInicio: hoyHaceMinutos(110),
      pedidos: [],
    })
    volcar(idPunto, recibir(datos, serie(2), 4104, 30), 70)

    const porPartes = recibir(datos, serie(3), 4105, 40)
    const devuelto = volcar(idPunto, porPartes, 55, { envases: 4 })
    // Everything dumped goes back, which leaves a dump with 0 envases that sorts last among the
    // recoverable ones.
    recuperar(datos, devuelto, devuelto.envases, devuelto.kilos)
    // recuperar has just added this row with the present time. Moved to 50 minutes ago, it falls
    // between the dump at 55 and the next at 40.
    datos.recuperaciones.at(-1)!.Fecha = hoyHaceMinutos(50)
    volcar(idPunto, porPartes, 40, { envases: 25 })
    // Without a toma, this dumps what the pallet still holds.
    volcar(idPunto, porPartes, 15)
  }

  // Ending this dump before the next is made closes its lote, so the second pallet opens a new
  // one, LV-419-2.
  volcar(419, recibir(datos, '41591', 4106, 32), 150).FechaFin = hoyHaceMinutos(60)
  // Part of the dump comes back. Its line makes lotes, so the recovery takes the dump's start,
  // already moved to 45 minutes ago.
  recuperar(datos, volcar(419, recibir(datos, '41592', 4106, 36), 45), 6, 117)
}

export function sembrar(datos: Datos) {
  // The lines come first because volcarEn and recuperar look up the line of the point and refuse
  // one they can't find.
  sembrarLineas(datos)
  sembrarPedidos(datos)
  sembrarFruta(datos)
  // The article must be in the store as well as in code, so that lookups by id find it.
  datos.articulos.push(DESTRIO)
  // Only this family has a default container for destrío; for others the route looks up id 0.
  datos.envasesDestrio.push({ idFamilia: FAMILIAS.laneLate.Id, idEnvase: ENVASES.cajon.Id })
  // The two forms get the same button; each pair names a form and the component that carries it.
  datos.personalizaciones.push(
    ...[
      ['frmVolcarMercanciaUnidadLogistica', 'PCVistaVolcarUL'],
      ['frmVolcarMercanciaUnidadLogisticaLectura', 'PCUltimosVolcados'],
    ].map(([Formulario, componente]) => ({
      Formulario: Formulario!,
      Componentes: [componente!],
      idsEntidad: [3103],
      operacion: {
        TipoComponente: TipoComponentePersonalizacion.Boton,
        Nombre: 'Avisar a calidad',
        Icono: 'fact_check.svg',
        PreloaderBloqueante: true,
        AccionEjecucion: { Codigo: 'CALIDAD' },
      },
    })),
  )
}
