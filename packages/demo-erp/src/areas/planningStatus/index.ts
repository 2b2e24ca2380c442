/*
 * Registers the area: its seeding, its routes from two modules and one menu entry with names in
 * Spanish, English and French.
 */
import type { Area } from '../../area'
import { rutasPedidos } from './pedidos'
import { sembrar } from './seeds'
import { rutasTrabajadores, type Dotacion } from './trabajadores'

/**
 * Built anew on each call, so no two data sets share the list.
 */
export const records = () => ({ dotaciones: [] as Dotacion[] })

export const area: Area = {
  block: 55,
  seed: sembrar,
  routes: [...rutasPedidos, ...rutasTrabajadores],
  menu: [
    {
      lugar: 30,
      Id: 6627,
      modulo: 7529,
      Formulario: '/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus',
      nombres: [
        'Estado de pedidos en producción',
        'Status of orders in production',
        'État des commandes en production',
      ],
    },
  ],
}
