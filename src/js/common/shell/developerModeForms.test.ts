/*
 * Builds a catalogue of forms from four sample routes and the real module mappings, then checks
 * its grouping and the page names looked up in it. Both tests share the one catalogue.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { expect, it, vi } from 'vitest'
import { getRouteNameByForm, totalFormsOf } from './developerModeForms'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl, Commercialisation } = ModuleProcessMappings
const { Palletized } = ProductionControl.Submodules
const route = (path: string, form?: PageRoute['form']) => ({ path, form, page: vi.fn() })

/**
 * The module must be the very object from the mappings, since routes are matched to it by
 * identity, not by name.
 */
const forms = totalFormsOf([
  route('/'),
  route('/frmExpedition', { module: Commercialisation, ...Commercialisation.Processes.Expeditions }),
  route('/frmExpeditionEditLines', { module: Commercialisation, Name: 'Líneas' }),
  route('/picking', { module: Palletized, ...Palletized.Processes.Picking }),
])

it('groups the pages by module and submodule, and leaves out those that have none', () => {
  expect(forms).toMatchObject([
    {
      Id: 7529,
      Procesos: [],
      SubModulos: [
        { Nombre: 'Paletizado', Procesos: [{ Id: 7636, Nombre: 'Picking', Formulario: '/picking' }] },
      ],
    },
    { Id: 7548, Procesos: [{ Nombre: 'Expediciones' }, { Nombre: 'Líneas' }], SubModulos: [] },
  ])
})

// "/frmExpeditionEditLines" contains "/frmExpedition" too, but the longer path wins; "/settings/"
// contains no catalogue path and gets no name.
it.each([
  ['/', 'Dashboard'],
  ['/picking', 'Picking'],
  ['/frmExpeditionEditLines', 'Líneas'],
  ['/frmExpedition/other', 'Expediciones'],
  ['/settings/', undefined],
])('names the page %s: %s', (path, name) => expect(getRouteNameByForm(path, forms)).toBe(name))
