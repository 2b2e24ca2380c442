import type named from 'virtual:texts-and-icons/*'
import { addTexts, loadAllTexts } from '@/js/i18n'
import { addIcons, loadAllIcons } from './icons'

export function addTextsAndIcons({ texts, icons }: typeof named) {
  addTexts(texts)
  addIcons(icons)
}

export const loadTextsAndIcons = () => Promise.all([loadAllTexts(), loadAllIcons()])

/** For whatever the sign-in or the main view loads on demand: they have only their own texts and icons. */
export const withTextsAndIcons =
  <Loaded>(load: () => Promise<Loaded>) =>
  async () =>
    (await Promise.all([load(), loadTextsAndIcons()]))[0]
