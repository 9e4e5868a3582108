import type { Component } from 'vue'
import { definePart } from '@/components/ui/definePart'

const files = import.meta.glob<{ default: Component }>('/src/**/*.gallery.vue')

interface Piece {
  /** Where its file lies, which is also its address in the gallery: "components/ui/controls/Picker". */
  path: string
  name: string
  folder: string
  component: Component
}

/** Every component that has a gallery file beside it. */
export const pieces: Piece[] = Object.entries(files).map(([file, load]) => {
  const path = file.slice('/src/'.length, -'.gallery.vue'.length)
  const cut = path.lastIndexOf('/')
  return { path, name: path.slice(cut + 1), folder: path.slice(0, cut), component: definePart(load) }
})
