/** The items that are not among the sent ones. Of several that read alike, each sent one takes one away. */
export function withoutSent<Item>(items: Item[], sent: Item[], contentOf: (item: Item) => string) {
  const contents = sent.map(contentOf)
  return items.filter(item => {
    const place = contents.indexOf(contentOf(item))
    if (place >= 0) contents.splice(place, 1)
    return place < 0
  })
}
