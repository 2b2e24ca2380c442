import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { haceMinutos } from '../fechas'
import type { Caja } from '../tipos'
import { ENVASADOS } from './confecciones'

export const cajasDe = ({ Id, Articulo, Envase, Pale }: TipoEnvasadoElementoProduccion, cuantas: number) =>
  Array.from({ length: cuantas }, (_, n): Caja => ({
    Id: Id * 10_000 + n + 1,
    CodigoBarras: `${Id}${`${n + 1}`.padStart(6, '0')}`,
    Producto: Articulo,
    Envase,
    Palet: Pale,
    Fecha: haceMinutos(20),
    idPale: 0,
  }))

export const trabajador = (Id: number, Nombre: string, PrimerApellido: string) => ({
  Id,
  Codigo: `${100 + Id}`,
  Sujeto: { Id: 500 + Id, Nombre, PrimerApellido, NombreSujeto: `${Nombre} ${PrimerApellido}` },
})

export const crearCajas = () => ({
  cajas: [
    ...cajasDe(ENVASADOS.expositor, 99),
    ...cajasDe(ENVASADOS.pomelo, 30),
    ...cajasDe(ENVASADOS.navelina, 10),
  ],
  trabajadores: [
    trabajador(1, 'Amparo', 'Ferrer'),
    trabajador(2, 'Vicent', 'Sanchis'),
    trabajador(3, 'Nadia', 'El Amrani'),
    trabajador(4, 'Ionela', 'Popescu'),
  ],
  actividades: [
    { Id: 1, Codigo: '001', Nombre: 'Encajado a mano', DescripcionCorta: 'Encajado' },
    { Id: 2, Codigo: '002', Nombre: 'Tría y selección', DescripcionCorta: 'Tría' },
  ],
})
