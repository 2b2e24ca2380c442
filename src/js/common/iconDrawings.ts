const files = import.meta.glob<string>('/src/static/icons/*.svg', {
  eager: true,
  query: '?raw',
  import: 'default',
})

export function drawingOf(name: string) {
  const [, viewBox, shapes] =
    files[`/src/static/icons/${name}.svg`]?.match(/viewBox="(.*?)".*?>(.*)<\/svg>/s) ?? []
  if (!shapes) return void console.error(`There is no icon "${name}"`)
  return { viewBox, shapes }
}
