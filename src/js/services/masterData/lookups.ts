import type { Almacen } from '@tillora/common/entorno'
import { parametrosSP } from '@tillora/common/respuesta'
import type { Direccion, Pais, TipoCliente } from '@tillora/common/sujetos'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callFetchCountries = ({ filter = '' } = {}) =>
  callExecuteSPERP<Pais>('APPTILLORA_Paises', parametrosSP({ filtro: filter }), 'Comun.PaisJSON')

export const callFetchClientTypes = ({ filter = '', enterpriseGroupIds = [] as number[] } = {}) =>
  callExecuteSPERP<TipoCliente>(
    'APPTILLORA_TiposCliente',
    parametrosSP({ filtro: filter, idsGrupoEmpresarial: enterpriseGroupIds.join() }),
    'Comun.TipoClienteJSON',
  )

export const callDireccionesXidSujeto = (filtro: string, idSujeto: number | '') =>
  callExecuteSPERP<Direccion>(
    'APPTILLORA_DireccionesXidSujeto',
    parametrosSP({ filtro, idSujeto }),
    'DireccionJSON',
  )

export const callFetchWarehousesForEnterpriseGroupsAndLocations = ({
  filter = '',
  enterpriseGroupIds = [] as number[],
  locationIds = [] as number[],
} = {}) =>
  callExecuteSPERP<Almacen>(
    'APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion',
    parametrosSP({
      filtro: filter,
      idsGrupoEmpresarial: enterpriseGroupIds.join(),
      idsUbicacion: locationIds.join(),
    }),
    'AlmacenJSON',
  )

/** Those of all warehouses, unless one is given. */
export const callUbicacionesXAlmacen = (
  filtro: string,
  idsGrupoEmpresarial?: number,
  idsAlmacen: number | '' = '',
) =>
  callExecuteSPERP<Ubicacion>(
    'APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen',
    parametrosSP({ filtro, idsGrupoEmpresarial, idsAlmacen }),
    'Almacen.UbicacionJSON',
  )
