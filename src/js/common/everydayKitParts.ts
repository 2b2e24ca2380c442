// The kit's parts that every page may count on. The sign-in form has none of them.
import Popover from 'framework7/components/popover'
import Popup from 'framework7/components/popup'
import Toggle from 'framework7/components/toggle'
import { useKitPart } from './kit'

useKitPart(Popover, Popup, Toggle)
