import { useAppConfigStore } from './appConfig'

/** Where the user works now. Functions, since that can change during a session. */
export const entorno = () => useAppConfigStore().userEnviroment?.EntornoDeTrabajo

export const idGrupo = () => entorno()?.GrupoEmpresarial?.Id ?? 0
export const idEmpresa = () => entorno()?.Empresa?.Id ?? 0
