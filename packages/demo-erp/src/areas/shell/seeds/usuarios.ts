import type { EntornoDeTrabajo } from '@tillora/common/entorno'
import dayjs from 'dayjs'

export interface Usuario {
  Id: number
  Codigo: string
  Clave: string
  /** The number that the user's NFC card reads as. */
  Tarjeta: number
  /** Ids of the processes that the user may open; null: all. */
  Procesos: number[] | null
  Entorno: EntornoDeTrabajo
}

const usuario = (Id: number, Codigo: string, Procesos: number[] | null): Usuario => ({
  Id,
  Codigo,
  Clave: Codigo,
  Tarjeta: 1000 + Id,
  Procesos,
  Entorno: {
    Usuario: { Id, Codigo, Sujeto: { Id: 900 + Id } },
    GrupoEmpresarial: { Id: 1, Codigo: 'GLV', Nombre: 'Grupo La Vega' },
    Empresa: { Id: 1, Codigo: 'CLV', Nombre: 'Cítricos La Vega S. Coop. V.' },
    Centro: { Id: 1, Codigo: 'CAR', Nombre: 'Central Carcaixent' },
    Almacen: { Id: 1, Codigo: 'A1', Nombre: 'Almacén central' },
    FechaTrabajo: dayjs().format('YYYY-MM-DDT00:00:00'),
    IdDivisaFuncional: 1,
    Venta: null,
    Vendedor: null,
    CentroSubasta: null,
    Campanya: { Id: 1 },
  },
})

export const createUsuarios = () => [usuario(1, 'demo', null), usuario(2, 'operario', [7633])]

export const INSTALACION = { Codigo: 'DEMO', Nombre: 'Cítricos La Vega' }

/** User and password of the internal area. */
export const ACCESO_INTERNO = 'soporte'
