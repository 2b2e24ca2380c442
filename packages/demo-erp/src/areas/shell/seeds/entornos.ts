import { WorkEnvironmentOperations } from '@tillora/common/enums'

const { WORK_ENVIRONMENT, WAREHOUSE } = WorkEnvironmentOperations

/** Where a user can work. The second group has one of everything. */
export const createEntornos = () => ({
  gruposEmpresariales: [
    { Id: 1, Codigo: 'GLV', Nombre: 'Grupo La Vega' },
    { Id: 2, Codigo: 'GVS', Nombre: 'Grupo Vega del Sur' },
  ],
  empresas: [
    { Id: 1, Codigo: 'CLV', Nombre: 'Cítricos La Vega S. Coop. V.', IdGrupoEmpresarial: 1 },
    { Id: 2, Codigo: 'LVX', Nombre: 'La Vega Exportación, S.A.', IdGrupoEmpresarial: 1 },
    { Id: 3, Codigo: 'VS', Nombre: 'Hortalizas Vega del Sur, S. Coop.', IdGrupoEmpresarial: 2 },
  ],
  centros: [
    { Id: 1, Codigo: 'CAR', Nombre: 'Central Carcaixent', IdEmpresa: 1 },
    { Id: 2, Codigo: 'ALZ', Nombre: 'Planta de Alzira', IdEmpresa: 1 },
    { Id: 3, Codigo: 'SAG', Nombre: 'Terminal de Sagunto', IdEmpresa: 2 },
    { Id: 4, Codigo: 'EJI', Nombre: 'Central El Ejido', IdEmpresa: 3 },
  ],
  /** The first user may change everything, the second only the warehouse and the date. */
  operacionesEntorno: [
    ...Object.values(WorkEnvironmentOperations).map(operacion => ({ ...operacion, IdUsuario: 1 })),
    ...[WORK_ENVIRONMENT, WAREHOUSE].map(operacion => ({ ...operacion, IdUsuario: 2 })),
  ],
})
