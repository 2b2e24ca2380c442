import type { Almacen } from '@tillora/common/entorno'
import type {
  DatosParteReparacion,
  ParteProduccionPrevistoEntrada,
  ParteProduccionRealEntrada,
} from '@tillora/common/reparaciones'
import type { Respuesta } from '@tillora/common/respuesta'
import { asList } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { get, post } from './resource'

export const callFetchWarehouses = (idParteProduccion: number) =>
  asList(get<Almacen[]>('/FetchWarehouses', { idParteProduccion }))

export const callFetchRealConsumptions = (idParteProduccion: number) =>
  asList(get<ParteProduccionRealEntrada[]>('/FetchRealConsumptions', { idParteProduccion }))

export const callFetchExpectedConsumptions = (idParteProduccion: number) =>
  asList(get<ParteProduccionPrevistoEntrada[]>('/FetchExpectedConsumptions', { idParteProduccion }))

export const callSaveArticles = (datos: DatosParteReparacion) => post<Once<Respuesta>>('/SaveArticles', datos)

export const callModifyQuantityConsumedArticle = (entrada: ParteProduccionRealEntrada) =>
  post('/ModifyQuantityConsumedArticle', entrada)

export const callDeleteArticle = (entrada: ParteProduccionRealEntrada) => post('/DeleteArticle', entrada)
