/*
 * Mounts one Vue page on Framework7; its start is what the app's start is compared with.
 */
import 'framework7/css'
import Framework7Vue from 'framework7-vue'
import Framework7 from 'framework7/lite'
import { createApp } from 'vue'
import BarePage from './BarePage.vue'

Framework7.use(Framework7Vue)
createApp(BarePage).mount('#app')
