import type {
  CantidadesPorFamiliaArticulo,
  CantidadPorArticulo,
  CantidadPorFamiliaArticulo,
} from '@tillora/common/production/existencias'
import { parametrosSP } from '@tillora/common/respuesta'
import { callExecuteSPERP } from '@/js/services/procedures'

type Id = number | null
type Ids = number[] | null

const joined = (ids: Ids) => ids?.join() ?? null

export const callFetchProductsStock = ({
  articleIds = [] as Ids,
  warehouseId = null as Id,
  locationId = null as Id,
  articleFamilyIds = [] as Ids,
}) =>
  callExecuteSPERP<CantidadesPorFamiliaArticulo>(
    'APPTILLORA_ExistenciasProductos',
    parametrosSP({
      idsArticulo: joined(articleIds),
      idAlmacen: warehouseId,
      idUbicacion: locationId,
      idsFamiliaArticulo: joined(articleFamilyIds),
    }),
    'Comun.CantidadesPorFamiliaArticuloJSON',
  )

export const callFetchMaterialsStock = ({
  articleIds = [] as Ids,
  warehouseId = null as Id,
  locationId = null as Id,
}) =>
  callExecuteSPERP<CantidadPorArticulo>(
    'APPTILLORA_ExistenciasMateriales',
    parametrosSP({ idsArticulo: joined(articleIds), idAlmacen: warehouseId, idUbicacion: locationId }),
    'Comun.CantidadPorArticuloJSON',
  )

export const callFetchArticleFamilyAccumulatedConsumptionInPlanifications = ({
  warehouseId = null as Id,
  articleFamilyIds = [] as Ids,
}) =>
  callExecuteSPERP<CantidadPorFamiliaArticulo>(
    'APPTILLORA_PendienteDeConsumirFamiliasPlanificacionesEnCurso',
    parametrosSP({ idAlmacen: warehouseId, idsFamiliaArticulo: joined(articleFamilyIds) }),
    'Comun.CantidadPorFamiliaArticuloJSON',
  )

export const callFetchMaterialsAccumulatedConsumptionInPlanifications = ({
  warehouseId = null as Id,
  articleIds = [] as Ids,
}) =>
  callExecuteSPERP<CantidadPorArticulo>(
    'APPTILLORA_PendienteDeConsumirMaterialesPlanificacionesEnCurso',
    parametrosSP({ idAlmacen: warehouseId, idsArticuloMaterial: joined(articleIds) }),
    'Comun.CantidadPorArticuloJSON',
  )
