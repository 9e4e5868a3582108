/** What only texts from elsewhere need. Those of our own editor show without it. */
export { holdFilms } from './burdens'
export { isStillDrawing } from './drawings'
export { confine } from './frames'
export { order } from './order'
export { prepare } from './prepare'
export { keepHarmlessStyles } from './styles'
