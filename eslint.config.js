/*
 * Builds the lint configuration: small functions turn the order of the folders and a few selectors
 * into entries, and one call puts them after the recommended sets. Where several entries give
 * options for one rule and match the same file, the last replaces the others instead of adding to
 * them. The order of entries therefore matters: those for components/ui and components/files come
 * after the one for components, and repeat what they still need of it.
 */
import regexp from 'eslint-plugin-regexp'
import pluginVue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'
import { knownToBrowsers, styleSheets } from './scripts/lint/browsers.mjs'
import { noCircles } from './scripts/lint/circles.mjs'
import { knownOwners } from './scripts/lint/owners.mjs'
import { freshAtOnce } from './scripts/lint/fresh.mjs'
import { noLiteralSpreads } from './scripts/lint/spreads.mjs'
import { takenAtPress } from './scripts/lint/presses.mjs'
import { namedSubjects } from './scripts/lint/subjects.mjs'

// Imports go one way: core ← services ← presentation ← components ← admin, campaignManagement, landing. Within a folder they begin
// with "./", across folders with "@/", so that these rules see them all.
const rooms = ['core', 'services', 'presentation', 'components', 'admin', 'campaignManagement', 'landing']
/**
 * These may not import from one another in either direction, while the other rooms are only kept
 * from those after them. A name has to stand in rooms as well, because the entries are made from
 * that list.
 */
const lazyRooms = ['admin', 'campaignManagement', 'landing']

/**
 * Matches ".." only as a whole part of a path: "../x" and "./a/../b" are refused, "./x..y" passes.
 * The patterns for rooms look for "@/" at the beginning, so a relative path out of the folder
 * would slip past them.
 */
const upwards = { regex: '(^|/)\\.\\.(/|$)', message: 'Write "@/…" for what lies in another folder.' }

/**
 * For "services" this forbids presentation, components and the three lazy rooms; for
 * "campaignManagement" it forbids admin and landing, though admin stands before it in the list.
 */
function mayNotImport(room) {
  // A name that is not in rooms gives -1, so the slice begins at 0 and forbids all rooms.
  const above = rooms.slice(rooms.indexOf(room) + 1)
  const others = lazyRooms.includes(room) ? lazyRooms.filter((other) => other !== room) : above
  return others.map((other) => ({
    regex: `^@/${other}/`,
    message: `${room} may not import from ${other}: imports go one way.`,
  }))
}

// What serves every area knows none of them.
const mayKnowAreas = (names) => ({
  regex: `^@/components/(?!(${names.join('|')})/)`,
  message: `This may import ${names.join(' and ')} only: it serves every area.`,
})

/**
 * Narrowed to one name, so other named imports from vue pass. It takes effect through hold, which
 * puts it among the patterns of each folder.
 */
const bareParts = {
  regex: '^vue$',
  importNames: ['defineAsyncComponent'],
  message: 'Use definePart (components/ui/definePart): it says when the code does not come, and tries again.',
}

/**
 * The "~" finds a loading attribute that comes after src in the same tag: <img src loading> is
 * reported, <img loading src> and an image without loading are not. key.name is the name of a
 * plain attribute, key.argument.name that of a bound one.
 */
const loadingFirst = {
  selector:
    'VElement[name=img] VAttribute:matches([key.name=src], [key.argument.name=src]) ~ VAttribute:matches([key.name=loading], [key.argument.name=loading])',
  message: 'Write loading before src: attributes are set in this order, and a picture that is set loads at once.',
}
/**
 * Reports a bound error that reads faults on a tag whose name ends like a form control, when its
 * start tag has no required, plain or bound. :required="false" counts as present, which is how an
 * optional field passes.
 */
const visibleNeeds = {
  selector:
    'VElement[name=/(field|picker|choices|checkbox|richtext|autocomplete)$/] > VStartTag:not(:has(VAttribute:matches([key.name=required], [key.argument.name=required]))) > VAttribute[key.argument.name=error] Identifier[name=faults]',
  message: 'Write required beside the fault: its mark says what has to be filled in. Else write :required="false".',
}

/**
 * Adds upwards and bareParts itself, since a later entry for the same files replaces the whole
 * list. For a folder within a room, the caller has to pass the room's own patterns again.
 */
const hold = (folder, patterns) => ({
  files: [`src/${folder}/**/*.{ts,vue}`],
  ignores: ['**/*.test.ts'],
  rules: { 'no-restricted-imports': ['error', { patterns: [upwards, bareParts, ...patterns] }] },
})

/**
 * For a file in src/core, the options of the second call below replace the empty ones of the
 * first, so the narrower call has to come later.
 */
const allowNoCircles = (files, options) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: { 'quorvel/no-circles': ['error', options] },
})

/**
 * The first entry holds nothing but ignores, which takes these folders out of the whole run; with
 * another key beside it, it would only limit that one entry. The entry for entrance gives
 * vue/no-restricted-syntax anew without visibleNeeds, so it has to follow the general rules.
 */
export default tseslint.config(
  {
    ignores: ['dist/', '.data/', 'node_modules/', 'public/', 'phone/', 'test-results/', 'playwright-report/'],
  },
  {
    plugins: {
      quorvel: {
        rules: {
          'no-circles': noCircles,
          'known-to-browsers': knownToBrowsers,
          'known-owners': knownOwners,
          'no-literal-spreads': noLiteralSpreads,
          'taken-at-press': takenAtPress,
          'fresh-at-once': freshAtOnce,
          'named-subjects': namedSubjects,
        },
      },
      regexp,
    },
  },
  ...tseslint.configs.recommended,
  ...pluginVue.configs['flat/recommended'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    rules: {
      'no-undef': 'off',
      'quorvel/no-literal-spreads': 'error',
      // Patterns whose time grows with the square of the text: a long post would stop everybody's page, or the server.
      'regexp/no-super-linear-move': ['error', { report: 'potential', ignorePartial: false }],
      'regexp/no-super-linear-backtracking': ['error', { report: 'potential' }],
      'vue/no-v-html': 'error',
      'vue/no-undef-components': 'error', // also a component that draws itself, once its file has another name
      'vue/no-restricted-syntax': ['error', loadingFirst, visibleNeeds],
      'vue/multi-word-component-names': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-deprecated-slot-attribute': 'off', // a prop of publication slots; the old attribute is gone
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  {
    // Whoever signs in fills in everything: marks would say nothing.
    files: ['src/components/entrance/**/*.vue'],
    rules: { 'vue/no-restricted-syntax': ['error', loadingFirst] },
  },
  { files: ['src/**/*.css'], languageOptions: { parser: styleSheets } },
  {
    files: ['src/**/*.{ts,vue,css}'],
    ignores: ['**/*.test.ts', 'src/gallery/**'],
    rules: { 'quorvel/known-to-browsers': 'error', 'quorvel/named-subjects': 'error' },
  },
  {
    // Everybody else takes the component.
    files: ['src/**/*.vue'],
    ignores: ['src/components/ui/controls/IconButton.vue'],
    rules: { 'vue/no-restricted-class': ['error', 'icon-button'] },
  },
  {
    files: ['src/services/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ':not(TaggedTemplateExpression, NewExpression) > TemplateLiteral[expressions.length>0][quasis.0.value.raw=/^\\u002F/]',
          message: 'Write apiPath`/…`: it keeps each value within its part of the path.',
        },
      ],
    },
  },
  {
    files: ['services', 'components', 'admin', 'campaignManagement'].map((room) => `src/${room}/**/*.ts`),
    ignores: ['**/*.test.ts'],
    rules: { 'quorvel/known-owners': 'error' },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: { 'quorvel/taken-at-press': 'error', 'quorvel/fresh-at-once': 'error' },
  },
  {
    files: ['tests/*.journey.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ':matches(CallExpression[callee.object.name=Date][callee.property.name=now], NewExpression[callee.name=Date][arguments.length=0]):not([callee.property.name=/^evaluate/] *)',
          message: 'Write clock.now(): a journey has a time of its own.',
        },
      ],
    },
  },
  ...rooms.map((room) => hold(room, mayNotImport(room))),
  hold('components/ui', [...mayNotImport('components'), mayKnowAreas(['ui'])]),
  hold('components/files', [...mayNotImport('components'), mayKnowAreas(['ui', 'files'])]),
  allowNoCircles(['src/**/*.{ts,vue}'], {}),
  allowNoCircles(['src/core/**/*.{ts,vue}'], { onDemand: true }),
  allowNoCircles(['server/**/*.ts'], { types: true }),
)
