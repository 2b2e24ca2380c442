/*
 * Handles the request that changes where the calling user works and on which date. Each place sent
 * is looked up again by its id and must belong to the place chosen above it, so a wrong
 * combination is rejected before anything is written. The stored rows, not the ones sent, then go
 * into the user's environment.
 */
import type { EntornoTrabajoSetRequest } from '@tillora/common/entorno'
import dayjs from 'dayjs'
import { aceptada, post, rechazar } from '../../route'
import { usuarioDe } from './acceso'

export const rutasEntorno = [
  post<EntornoTrabajoSetRequest>('/api/apps/SetUserWorkEnvironment', peticion => {
    const { datos, body } = peticion
    const GrupoEmpresarial =
      datos.gruposEmpresariales.find(({ Id }) => Id === body.GrupoEmpresarial.Id) ??
      rechazar('El grupo empresarial no existe.')
    const delGrupo = <Row extends { Id: number; IdGrupoEmpresarial: number }>(rows: Row[], id: number) =>
      rows.find(row => row.Id === id && row.IdGrupoEmpresarial === GrupoEmpresarial.Id)

    const Empresa = delGrupo(datos.empresas, body.Empresa.Id) ?? rechazar('La empresa no es de ese grupo.')
    const Centro =
      datos.centros.find(({ Id, IdEmpresa }) => Id === body.Centro.Id && IdEmpresa === Empresa.Id) ??
      rechazar('El centro no es de esa empresa.')
    // The warehouse is optional. Without one the blank row with Id 0 replaces the previous
    // warehouse.
    const Almacen = body.Almacen
      ? (delGrupo(datos.almacenes, body.Almacen.Id) ?? rechazar('El almacén no es de ese grupo.'))
      : { Id: 0, Codigo: '', Nombre: '' }
    const FechaTrabajo = dayjs(new Date(body.FechaTrabajo)).format('YYYY-MM-DDTHH:mm:ss')

    // Merged, not replaced, so fields such as `Usuario` and `IdDivisaFuncional` stay.
    Object.assign(usuarioDe(peticion).Entorno, { GrupoEmpresarial, Empresa, Centro, Almacen, FechaTrabajo })
    return aceptada()
  }),
]
