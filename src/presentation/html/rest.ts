/** What only texts from elsewhere need. Those of our own editor show without it. */
export { holdFilms, lighten } from './burdens'
export { confine } from './frames'
export { order } from './order'
export { keepHarmlessStyles } from './styles'
