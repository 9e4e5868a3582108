// Writes the documents of the demo data: npx tsx server/demo/drawing/documents.ts
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from '../../../scripts/chromium.mjs'
import { officeRelations, officeTypes, pack, xlsx } from '../../exports'
import { html } from '../../html'

/**
 * Found from the place of this module, so the script can be started from any directory.
 */
const folder = join(import.meta.dirname, '..', 'files')
const xml = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
/**
 * Replaces a file of the same name, so running the script again renews the documents in place.
 */
const keep = (name: string, content: Buffer) => writeFileSync(join(folder, name), content)

/**
 * Pairs of a heading and its text. The first pair is the title of the whole document and gets
 * larger letters than the others.
 */
const guide = [
  [
    'Le guide du geste juste',
    'Deux pages à garder sous la main, pour conseiller et pour travailler sans se faire mal.',
  ],
  [
    'Avant de commencer',
    'Choisissez un endroit à l’ombre, à plat, et facile d’accès. Préparez les outils et les gants.',
  ],
  ['La bonne recette', 'Une part de matière humide, une part de matière sèche. On mélange, on aère, on patiente.'],
  ['Porter une charge', 'Pieds écartés, genoux pliés, dos droit, la charge contre soi. Au-delà de 15 kg, on est deux.'],
  ['En cas de doute', 'Demandez à votre responsable de rayon, ou écrivez dans « Jardin et plantes ».'],
]
// A Word document is a zip of XML parts: the types, a relation that points to the main part, and
// that part itself. Sizes are in half points, so the title's 44 is 22 pt, the other headings' 30
// is 15 pt and the text's 24 is 12 pt. The line breaks are put inside the tags, so that no white
// space ends up between the elements. The paragraphs are joined by hand, as an array in a plain
// template would get commas.
keep(
  'guide.docx',
  pack({
    '[Content_Types].xml': officeTypes({ '/word/document.xml': 'wordprocessingml.document.main' }),
    '_rels/.rels': officeRelations({ officeDocument: 'word/document.xml' }),
    'word/document.xml': `${xml}<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${guide
      .map(
        ([title, text], index) =>
          html`<w:p
              ><w:pPr><w:spacing w:before="240" w:after="80" /></w:pPr
              ><w:r
                ><w:rPr><w:b /><w:color w:val="0F8A5F" /><w:sz w:val="${index ? 30 : 44}" /></w:rPr
                ><w:t>${title}</w:t></w:r
              ></w:p
            ><w:p
              ><w:r
                ><w:rPr><w:sz w:val="24" /></w:rPr><w:t>${text}</w:t></w:r
              ></w:p
            >`,
      )
      .join('')}</w:body></w:document>`,
  }),
)

/**
 * The first row holds the headings, and each following row starts with a shop. The amounts are
 * numbers rather than text.
 */
const stock: (string | number)[][] = [
  ['Magasin', 'Jardin', 'Décoration', 'Quincaillerie', 'Retours'],
  ['Nantes', 1840, 960, 2210, 34],
  ['Rennes', 1520, 870, 1980, 21],
  ['Lille', 1310, 1140, 2050, 40],
  ['Strasbourg', 1270, 1020, 1890, 18],
  ['Bordeaux', 1960, 930, 2140, 29],
  ['Toulouse', 1730, 880, 2020, 25],
  ['Marseille', 1680, 1010, 2330, 37],
]
keep('tableau.xlsx', xlsx(stock, 'Stocks'))

/** For trying the import of posts. The last lines contain a trade, a shop and a sum that the form doesn't know. */
const incidents: (string | number)[][] = [
  ['Objet', 'Magasin', 'Nature', 'Urgence', 'Début des travaux', 'Description', 'Coût estimé'],
  ['Gouttière percée', 'Orival Nantes', 'Toiture', 'Haute', '12/01/2026', 'Elle fuit au-dessus de la réserve.', 480],
  ['Néon de la caisse 3', 'Orival Lille', 'Électricité', 'Basse', '', 'Il clignote depuis lundi.', 35],
  ['Chauffage de l’accueil', 'Orival Rennes', 'Chauffage', 'Normale', '20/01/2026', 'Il s’arrête la nuit.', 220],
  ['Façade à repeindre', 'Orival Bordeaux', 'Peinture', 'Basse', '', 'La pluie a taché l’enseigne.', 900],
  ['Porte du quai', 'Orival Brest', 'Portes et serrures', 'Haute', '', 'Elle ne ferme plus.', 'à voir'],
]
// Start dates are text with the day first, as in 20/01/2026, and an empty text where there is
// none. The cost is a number except in the last line, where it is words, so an import meets both
// kinds in one column.
keep('incidents.xlsx', xlsx(incidents, 'Incidents'))

/**
 * Each pair becomes a slide with two frames, the title 3 cm from the top and the text at 9 cm. The
 * pages are named from page1 to page4.
 */
const slides = [
  ['Les nouveautés de la saison', 'Jardin, décoration, éclairage'],
  ['Terreau sans tourbe', 'Reprise aussi bonne, arrosage plus suivi au début'],
  ['Suspensions en fibres', 'Légères, chaleureuses, livrées avec leur câble'],
  ['Trois questions à poser', 'Où ? Pour qui ? Avec quelle lumière ?'],
]
/**
 * The common start of the namespaces. The prefix, a part such as ":office:1.0", is completed where
 * it is used, and a namespace that differs by one character would make the elements unknown to a
 * reader.
 */
const opendocument = 'urn:oasis:names:tc:opendocument:xmlns'
/**
 * The package states its type twice, in the mimetype entry and for the root in the manifest, and
 * the two must agree. The entries are listed in the order of the object's keys, which is why
 * mimetype has to stay the first key there.
 */
const presentation = 'application/vnd.oasis.opendocument.presentation'
// In open document formats, the first entry must be the type, uncompressed.
keep(
  'nouveautes.odp',
  pack(
    {
      mimetype: presentation,
      'META-INF/manifest.xml': `${xml}<manifest:manifest xmlns:manifest="${opendocument}:manifest:1.0" manifest:version="1.2"><manifest:file-entry manifest:full-path="/" manifest:media-type="${presentation}"/><manifest:file-entry manifest:full-path="content.xml" manifest:media-type="text/xml"/></manifest:manifest>`,
      'content.xml': `${xml}<office:document-content xmlns:office="${opendocument}:office:1.0" xmlns:draw="${opendocument}:drawing:1.0" xmlns:text="${opendocument}:text:1.0" xmlns:svg="${opendocument}:svg-compatible:1.0" office:version="1.2"><office:body><office:presentation>${slides
        .map(
          ([title, text], index) =>
            html`<draw:page draw:name="page${index + 1}"
              ><draw:frame svg:x="2cm" svg:y="3cm" svg:width="24cm" svg:height="4cm"
                ><draw:text-box><text:p>${title}</text:p></draw:text-box></draw:frame
              ><draw:frame svg:x="2cm" svg:y="9cm" svg:width="24cm" svg:height="6cm"
                ><draw:text-box><text:p>${text}</text:p></draw:text-box></draw:frame
              ></draw:page
            >`,
        )
        .join('')}</office:presentation></office:body></office:document-content>`,
    },
    0,
  ),
)

/**
 * Percentages, drawn as bars that are 20 points wider than their value so that the label has room:
 * 62 gives a width of 82%, and 71, the largest, gives 91%. A share above 80 would be wider than
 * the column of text.
 */
const shares = [62, 54, 71, 48, 66, 59]
/**
 * A page meant for printing. Each second-level heading starts a new sheet, so the title stands
 * alone on the first one, pushed down by its margin of 60 mm. Sizes are in millimetres and points
 * because the result is paper, not a screen.
 */
const report = html`<!doctype html>
  <html lang="fr">
    <meta charset="utf-8" /><title>Orival</title
    ><style>
      @page {
        size: A4;
        margin: 22mm 20mm;
      }
      body {
        font:
          11.5pt/1.6 'Open Sans',
          'DejaVu Sans',
          sans-serif;
        color: #1f2937;
      }
      h1 {
        font-size: 30pt;
        line-height: 1.2;
        color: #0f8a5f;
        margin: 60mm 0 4mm;
      }
      h2 {
        break-before: page;
        color: #0f8a5f;
      }
      table {
        width: 100%;
        border-collapse: collapse;
      }
      td,
      th {
        padding: 2.5mm;
        border-bottom: 0.3mm solid #cbd5e1;
        text-align: left;
      }
      .bar {
        height: 7mm;
        margin: 3mm 0;
        background: #81b29a;
        border-radius: 1mm;
        padding-left: 2mm;
        color: #123;
      }
    </style>
    <h1>Document de référence</h1>
    <p>Orival, réseau des magasins. Version validée par la direction.</p>
    <h2>Ce qui change</h2>
    <p>
      Les équipes ont relu chaque étape sur le terrain. Trois points ont évolué : le contrôle se fait à deux, les délais
      sont écrits, et la personne à prévenir est toujours nommée.
    </p>
    <table>
      <tr>
        <th>Étape</th>
        <th>Qui</th>
        <th>Délai</th>
      </tr>
      ${[
        ['Préparer', 'Responsable de rayon', 'La veille'],
        ['Contrôler', 'Deux collègues', 'À l’ouverture'],
        ['Signer', 'Accueil', 'Le jour même'],
        ['Archiver', 'Siège', 'Sous huit jours'],
      ].map(
        (row) =>
          html`<tr>
            ${row.map((value) => html`<td>${value}</td>`)}
          </tr>`,
      )}
    </table>
    <h2>Les chiffres</h2>
    <p>Part des demandes traitées dans la journée, mois par mois.</p>
    ${shares.map((share) => html`<div class="bar" style="width: ${share + 20}%">${share} %</div>`)}
    <p>Une question ? Écrivez à l’auteur de la publication qui accompagne ce document.</p>
  </html>`

/**
 * The PDF is printed by a browser, as the report relies on CSS for its pages, table and bars.
 */
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
// The page takes a string, so the template's result is converted first.
await page.setContent(String(report))
// Without preferCSSPageSize, the sheet would have the browser's default size instead of the A4 of
// the style sheet. Without printBackground, the green of the bars would be left out.
writeFileSync(join(folder, 'rapport.pdf'), await page.pdf({ preferCSSPageSize: true, printBackground: true }))
// An open browser would keep the script from ending.
await browser.close()
