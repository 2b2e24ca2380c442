const files = import.meta.glob<string>('/src/static/icons/*.svg', {
  eager: true,
  query: '?raw',
  import: 'default',
})

/** An icon is one path. */
export function drawingOf(name: string) {
  const [, viewBox, outline] =
    files[`/src/static/icons/${name}.svg`]?.match(/viewBox="(.*?)".*? d="([^"]*)/s) ?? []
  if (!outline) return void console.error(`There is no icon "${name}"`)
  return { viewBox, outline }
}
