/*
 * Checks that the editor's tags and entities are resolved while other angle brackets stay.
 */
import { expect, it } from 'vitest'
import { noteText } from './noteText'

// "&amp;lt;" must end as "&lt;": entities are decoded once, with the ampersand last.
it.each([
  ['<b>Frágil</b><div>Etiqueta azul</div>', 'Frágil\nEtiqueta azul'],
  [
    '<p style="color:red">Cajas&nbsp;&amp; film</p><p>Sin <span>tapa</span><br/>ni asa</p>',
    'Cajas & film\nSin tapa\nni asa',
  ],
  ['Palés < 20 kg y > 5 kg', 'Palés < 20 kg y > 5 kg'],
  ['Avisar a <almacen@casa.es>', 'Avisar a <almacen@casa.es>'],
  ['&lt;b&gt; y &amp;lt;', '<b> y &lt;'],
  [null, ''],
])('reads %j as %j', (note, text) => {
  expect(noteText(note)).toBe(text)
})
