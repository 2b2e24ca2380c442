/**
 * Bundles the raw SVG text of the icons under their bare names: `/src/static/icons/print.svg`
 * becomes `print`.
 */
const files = import.meta.glob<string>('/src/static/icons/*.svg', {
  eager: true,
  query: '?raw',
  import: 'default',
})

export default Object.fromEntries(
  Object.entries(files).map(([file, svg]) => [file.replace(/.*\/|\.svg$/g, ''), svg]),
)
