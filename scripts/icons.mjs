// Draws the icon fonts, their style sheet and the pickers' list from src/assets/icons/catalogue.json.
// Run `node scripts/icons.mjs` after changing the catalogue, and commit what it writes.
//
// A catalogue entry gives a name its shape, or several shapes laid over each other, each as
// "shape scale left top" on the 256-unit grid of the source drawings.
import { readFile, writeFile } from 'node:fs/promises'
import shapes from '@iconify-json/ph/icons.json' with { type: 'json' }
import prettier from 'prettier'
import svg2ttf from 'svg2ttf'
import svgpath from 'svgpath'
import { compress } from 'wawoff2'

const folder = new URL('../src/assets/icons/', import.meta.url)
/**
 * The 256 units of the source grid times 4 make the 1024 units of the em, so these two numbers
 * change together.
 */
const gridScale = 4
const unitsPerEm = 1024
// Sets the middle of an icon at the middle of the capitals beside it.
const ascent = 896

/**
 * Each part is a key of the catalogue, and codes count up from firstCode. The first font has room
 * for 0xea00 - 0xe900 = 256 icons before its codes would run into those of the second.
 */
const fonts = [
  { part: 'first', file: 'icons.woff2', firstCode: 0xe900 },
  { part: 'more', file: 'icons-more.woff2', firstCode: 0xea00 },
]

/**
 * Gives the path of one shape in font units. The offset is applied before the grid scale, so it
 * counts in grid units: with "shape 0.5 64", an x of 256 becomes 256 * 0.5 + 64 = 192, then 768.
 */
function drawShape(description) {
  const [shape, scale = 1, left = 0, top = 0] = description.split(' ')
  // Only a drawing with a single filled path matches. Anything else stops the run, rather than
  // giving an icon with parts missing.
  const outline = shapes.icons[shape]?.body.match(/^<path fill="currentColor" d="([^"]+)"\/>$/)
  if (!outline) throw new Error(`No drawing "${shape}" made of a single outline`)
  return svgpath(outline[1]).scale(+scale).translate(+left, +top).scale(gridScale).round(0).toString()
}

/**
 * A code follows from the place in the catalogue: an entry put in between moves the codes of those
 * after it in the same part.
 */
function readIcons(entries, firstCode) {
  return Object.entries(entries).map(([name, source], index) => {
    const descriptions = [source].flat()
    return { name, descriptions, code: firstCode + index, paths: descriptions.map(drawShape) }
  })
}

async function drawFont(icons) {
  const glyphs = icons.map(({ name, code, paths }) => {
    // The y axis points down in SVG and up in fonts, so y becomes 896 - y: the top of the grid
    // lands at 896, the bottom at -128, which is the descent.
    const outline = svgpath(paths.join('')).scale(1, -1).translate(0, ascent).toString()
    return `<glyph glyph-name="${name}" unicode="&#${code};" d="${outline}"/>`
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="icons" horiz-adv-x="${unitsPerEm}">
    <font-face font-family="Quorvel icons" units-per-em="${unitsPerEm}" ascent="${ascent}" descent="${ascent - unitsPerEm}"/>
    <missing-glyph/>${glyphs.join('')}</font></defs></svg>`
  // A fixed date keeps the file the same from run to run.
  return compress(svg2ttf(svg, { ts: 0 }).buffer)
}

const hex = (code) => code.toString(16)

/**
 * Both fonts share a family name, and the range tells the browser which file a character needs. It
 * runs from the first icon to the last, so a part needs at least one icon.
 */
function writeFontFace({ file, icons }) {
  return `@font-face {
    font-family: 'Quorvel icons';
    src: url('./${file}') format('woff2');
    font-display: block;
    unicode-range: U+${hex(icons[0].code)}-${hex(icons.at(-1).code)};
  }`
}

/**
 * Aliases are whole class names that point to an icon's name: { 'fa-x': 'x' } adds .fa-x beside
 * .icon-x.
 */
function writeGlyphRule({ name, code }, aliases) {
  const classes = [`icon-${name}`, ...Object.keys(aliases).filter((alias) => aliases[alias] === name)]
  return `${classes.map((each) => `.${each}::before`).join(', ')} { content: '\\${hex(code)}' }`
}

/**
 * The fallback circle sits in :where, which adds no specificity, so an icon's own rule wins over
 * it. The catalogue must keep an icon named circle, or this throws.
 */
function writeStyles(fonts, aliases) {
  const icons = fonts.flatMap((font) => font.icons)
  return `/* Written by scripts/icons.mjs. */
  ${fonts.map(writeFontFace).join('\n\n')}

  [class^='icon-']::before, [class*=' icon-']::before, [class^='fa-']::before, [class*=' fa-']::before {
    display: inline-block;
    width: 1em; /* also before the font has come */
    font-family: 'Quorvel icons';
    font-style: normal;
    font-weight: normal;
    font-variant: normal;
    line-height: 1;
    text-transform: none;
    letter-spacing: normal;
    -webkit-font-smoothing: antialiased;
    -moz-osx-font-smoothing: grayscale;
  }

  /* Servers may name icons that aren't here. */
  i:where([class^='icon-'], [class*=' icon-'], [class^='fa-'], [class*=' fa-'])::before {
    content: '\\${hex(icons.find(({ name }) => name === 'circle').code)}';
  }

  ${icons.map((icon) => writeGlyphRule(icon, aliases)).join('\n')}`
}

/**
 * The index runs on across both fonts, which keeps ids unique. Each layer stays a path of its own
 * here, whereas the font joins them into one glyph.
 */
function writeRecord({ name, descriptions, code, paths }, index) {
  const attrs = paths.map(() => ({}))
  const tags = [descriptions[0].split(' ')[0]]
  return {
    icon: { paths, attrs, isMulticolor: false, isMulticolor2: false, grid: 0, tags },
    attrs,
    properties: { order: index + 1, id: index, name, prevSize: 32, code },
    setIdx: 0,
    setId: 2,
    iconIdx: index,
  }
}

async function save(file, content) {
  await writeFile(new URL(file, folder), content)
  console.log(`${file}: ${(content.length / 1000).toFixed(1)} kB`)
}

/**
 * The file name lets Prettier choose the parser, CSS or JSON.
 */
async function saveFormatted(file, text) {
  const options = await prettier.resolveConfig(new URL(file, folder))
  await save(file, await prettier.format(text, { ...options, filepath: file }))
}

const catalogue = JSON.parse(await readFile(new URL('catalogue.json', folder), 'utf8'))
const drawnFonts = fonts.map((font) => ({ ...font, icons: readIcons(catalogue[font.part], font.firstCode) }))
const icons = drawnFonts.flatMap((font) => font.icons)

// Fonts, styles and record are written from the same drawn icons, so their codes agree. One of
// them replaced alone could show wrong icons.
for (const font of drawnFonts) await save(font.file, await drawFont(font.icons))
await saveFormatted('icons.css', writeStyles(drawnFonts, catalogue.aliases))
await saveFormatted('icons.json', JSON.stringify({ icons: icons.map(writeRecord) }))
console.log(`${icons.length} icons`)
