/*
 * Checks how a file's kind is told from its first bytes, and how a linked path on the server's
 * disk becomes a URL.
 */
import { expect, it } from 'vitest'
import { urlOf } from './attachments'
import { getFileExtensionFromBase64Content } from './file'

// "%PD" is only three of the five bytes that a PDF needs.
it.each([
  [btoa('\x89PNG\r\n\x1a\n\0\0\0\rIHDR'), 'png'],
  [btoa('%PDF-'), 'pdf'],
  [btoa('\xff\xd8\xff\xe0\0\x10JFIF'), 'jpg'],
  [btoa('\xff\xd8\xff\xe1\0\x10Exif'), 'jpg'],
  [btoa('%PD'), undefined],
  ['Error: sin archivo', undefined],
  ['', undefined],
])('the content %s is %s', (content, extension) => {
  expect(getFileExtensionFromBase64Content(content)).toBe(extension)
})

// A trailing slash on the server URL counts as an empty last segment, so "erp" stays in the second
// case. Paths without anything below "wwwroot" give no URL.
it.each([
  ['https://erp.test/a/erp', 'C:\\web\\wwwroot\\fotos\\\\1.png', 'https://erp.test/a/fotos/1.png'],
  ['https://erp.test/erp/', '/srv/wwwroot/fotos/1.png', 'https://erp.test/erp/fotos/1.png'],
  ['https://erp.test:81', 'C:\\wwwroot\\fotos\\1.png', 'https://erp.test:81/fotos/1.png'],
  ['https://erp.test/', 'C:\\wwwroot\\n#1 al 5%?.png', 'https://erp.test/n%231%20al%205%25%3F.png'],
  ['https://erp.test/erp', 'C:\\fotos\\1.png', undefined],
  ['https://erp.test/erp', 'C:\\wwwroot', undefined],
])('at %s the linked file %s is %s', (server, RutaImagenVinculada, url) => {
  expect(urlOf({ Id: 1, Texto: null, Archivo: null, RutaImagenVinculada }, server)).toBe(url)
})
