/*
 * Holds the screens of the application as plain data: an address, the role that is signed in, and
 * optional steps that open a dialog there. Addresses that depend on stored records are functions
 * of the running server, so they can only be worked out once a server exists. The step helpers are
 * called while the list is being built, take button names, and return a function that acts on a
 * page later. Beside the list stand checks that measure an open page in the browser and return
 * readable strings, an empty list meaning that nothing was found. They judge the page as it
 * stands, so any dialog has to be opened first.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { idOf, type Submit } from '../server/records/campaigns'
import type { StoredClient } from '../server/records/sponsorship'
import { demoWorkspaces } from '../server/demo/workspaces'
import type { Who } from './fixtures'

/**
 * An entry is visited in a fixed order: `path` gives the address for the role in `who`, and `open`
 * presupposes that this page is already loaded, as it works on what it finds there.
 */
export interface Screen {
  name: string
  /** Missing if nobody is signed in. */
  who?: Who
  /**
   * A function is for addresses with ids from the server's records. It isn't always a mere lookup:
   * the one of 'new password' creates a token with each call, so its result is neither constant
   * nor free of side effects.
   */
  path: string | ((server: RunningServer) => string)
  /** This screen only appears when the client is opened at its address. */
  isStart?: boolean
  /** Opens the dialog to be tested. */
  open?: (page: Page) => Promise<unknown>
}

/** Presses the buttons with these names, one after the other. */
const press =
  (...names: (string | RegExp)[]) =>
  async (page: Page) => {
    // The clicks have to be awaited one by one, since a later button may only exist after the
    // earlier press: 'Gérer mes abonnements' is searched after 'Filtrer' was clicked, and
    // Playwright waits for it to appear. A string matches any part of a name, regardless of case.
    // `first()` takes the earliest match in the document, as a click on a locator with several
    // matches would throw.
    for (const name of names) await page.getByRole('button', { name }).first().click()
  }
/**
 * Finds the button by the element it contains, not by its name. There is no `first()` here, so the
 * click fails if a page has two such buttons.
 */
const write = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
/** Chooses an action in the menu of the first post. */
const choose = (name: string) => async (page: Page) => {
  // Restricting the search to articles leaves out the menu of the workspace, whose button has the
  // same name and would come first if it stands above the posts.
  await page.getByRole('article').getByRole('button', { name: 'Choisir une action' }).first().click()
  // The action is searched in the whole page, not within the article, so it is found wherever the
  // opened menu is placed in the document.
  await press(name)(page)
}

/** Areas that can be scrolled sideways although they shouldn't: the page, and all that scroll vertically. */
export const findWideAreas = (page: Page) =>
  page.evaluate(() =>
    [document.documentElement, ...document.querySelectorAll('.scrollable')]
      .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)
      .map(({ className, scrollWidth, clientWidth }) => `${className || 'page'}: ${scrollWidth} > ${clientWidth}`),
  )

/** Dialogs that can be scrolled as a whole: their title and buttons would go out of sight. */
export const findLooseDialogs = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('[role=dialog]')]
      .filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + 1)
      .map(({ className, scrollHeight, clientHeight }) => `${className}: ${scrollHeight} > ${clientHeight}`),
  )

/** Words that go on in the next line although they have no hyphen. Addresses may: they are longer than a phone is wide. */
export const findBrokenWords = (page: Page) =>
  page.evaluate(() => {
    // A set, so that a word broken in several places is reported once.
    const found = new Set<string>()
    // Visits text nodes only, which gives offsets that a range can use directly. A word divided
    // among several elements is therefore judged piece by piece.
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    const range = document.createRange()
    while (texts.nextNode()) {
      const node = texts.currentNode as Text
      const element = node.parentElement!
      // Text that isn't rendered has no lines to measure. `visibilityProperty` also excludes
      // `visibility: hidden`, which keeps its boxes; text for screen readers counts as visible to
      // the browser and has to be excluded by its class.
      const isRead = element.checkVisibility({ visibilityProperty: true }) && !element.closest('.visually-hidden')
      // Takes runs of at least four characters without spaces or hyphens. "rendez-vous" gives
      // "rendez" and "vous", so a line break after the hyphen isn't reported. `index` is the
      // offset in the text node, just what `setStart` expects.
      for (const { 0: word, index } of isRead ? node.data.matchAll(/[^\s-]{4,}/g) : []) {
        if (/[@/.]/.test(word)) continue
        range.setStart(node, index)
        range.setEnd(node, index + word.length)
        // The bounding box encloses all pieces of the word, on whichever lines they stand.
        const { height } = range.getBoundingClientRect()
        if (range.getClientRects().length > 1 && height > 1.5 * range.getClientRects()[0].height) found.add(word)
      }
    }
    return [...found]
  })

/**
 * Controls that a press on their own text, icon or face doesn't reach, since the invisible part of another one lies over
 * it. The window gets very high for a moment, as only what stands in it can be pressed.
 */
export async function findCoveredControls(page: Page) {
  // Kept so that the window can get its size back at the end. Playwright returns null for a page
  // without a fixed viewport, so this check needs one that has it.
  const { width, height } = page.viewportSize()!
  // `elementFromPoint` finds nothing outside the window, so controls further down would go
  // unchecked. The width stays the same, as another one could switch the layout between phone and
  // desktop.
  await page.setViewportSize({ width, height: 3000 })
  // The callback runs in the browser and can't reach anything declared outside it in this module.
  // That is why all helpers are defined within it, and why it returns strings and not elements.
  const found = await page.evaluate(() => {
    // Serves twice: for the controls that are tested and for those that may cover them. Whatever
    // matches nothing in this list is never reported as a cover.
    const controls = 'a[href], button, input, select, textarea, summary, label, [role=option], [role=treeitem]'
    // The left and top edges belong to the box, the right and bottom ones don't. Of two boxes from
    // 0 to 100 and from 100 to 200, only the second holds x = 100, so neighbours never claim the
    // same point.
    const holds = ({ left, right, top, bottom }: DOMRect, x: number, y: number) =>
      x >= left && x < right && y >= top && y < bottom
    // Tells whether an element has a surface of its own that one can see. Borders count only if
    // there is one above and one below; a single line, as under a tab, doesn't make a face.
    const isPainted = (element: Element) => {
      const { backgroundColor, backgroundImage, borderTopWidth, borderBottomWidth } = getComputedStyle(element)
      // Computed colours without any opacity end in ", 0)": "rgba(0, 0, 0, 0)" counts as
      // unpainted, while "rgba(0, 0, 0, 0.5)" doesn't match the pattern and counts as painted.
      return (
        element.matches('img, input, select, textarea, video, canvas, svg') ||
        !/^rgba\(.*, 0\)$|^transparent$/.test(backgroundColor) ||
        backgroundImage !== 'none' ||
        (parseFloat(borderTopWidth) > 0 && parseFloat(borderBottomWidth) > 0)
      )
    }
    /** Where one sees a control: its face, or its words and icons. Within a field, buttons may stand beside the text. */
    const getFaces = (control: Element): DOMRect[] => {
      const { x, y, width, height } = control.getBoundingClientRect()
      if (width <= 1) return [] // its name for screen readers
      if (isPainted(control)) {
        // Only inputs lose their padding, as a button may lie there on purpose. One that is 300
        // wide, with 12 on the left and 40 on the right, has a face that begins at x + 12 and is
        // 248 wide. Its full height still counts.
        const { paddingLeft, paddingRight } = getComputedStyle(control)
        const [left, right] = control.matches('input') ? [parseFloat(paddingLeft), parseFloat(paddingRight)] : [0, 0]
        return [new DOMRect(x + left, y, width - left - right, height)]
      }
      // An unpainted control is seen only through its content, so this descends until it meets
      // painted elements, icons or text. The empty space between them is no face, and something
      // may lie over it.
      return [...control.childNodes].flatMap((node) => {
        if (node instanceof Element) {
          // An `i` counts with its whole box, without a look at what it contains; descending would
          // yield nothing for an icon that has no text node.
          return node.matches('i') ? [node.getBoundingClientRect()] : getFaces(node)
        }
        // A range gives one box per line of text. The box of the element would also include the
        // empty end of a short last line.
        const range = document.createRange()
        range.selectNodeContents(node)
        return [...range.getClientRects()]
      })
    }
    // Tells whether the point is cut off by the element itself or an ancestor that clips or
    // scrolls its content. A row scrolled out of its list still has coordinates, but other things
    // are rightly seen there. The climb ends before the body.
    const isShown = (element: Element, x: number, y: number) => {
      for (let box: Element | null = element; box && box !== document.body; box = box.parentElement)
        if (getComputedStyle(box).overflow !== 'visible' && !holds(box.getBoundingClientRect(), x, y)) return false
      return true
    }
    // Returns the control that would wrongly get a press at this point, or null if the press
    // arrives or its miss is to be expected. Each condition below rules out one harmless case;
    // what is left is an unseen part of another control.
    const findCover = (control: Element, x: number, y: number) => {
      // What lies on top is often an icon or a span, so `closest` climbs to the control it belongs
      // to. Outside the window there is no element at all, and the point passes as uncovered.
      const cover = document.elementFromPoint(x, y)?.closest(controls)
      // `contains` is also true for the element itself, so this covers the normal case in which
      // the press arrives, as well as nested controls such as an input within its label.
      if (!cover || cover.contains(control) || control.contains(cover) || !isShown(control, x, y)) return null
      // A dialog lies over the page by design. Only controls of the same dialog are compared, or
      // two that are both outside of any, where `closest` gives null for each.
      if (cover.closest('[role=dialog]') !== control.closest('[role=dialog]')) return null
      // A press on a label is passed on to its field, so it isn't lost. Elements that can't have
      // labels lack this property, hence the empty list as a fallback.
      if ([...((control as HTMLInputElement).labels ?? [])].some((label) => label.contains(cover))) return null
      if (cover instanceof HTMLLabelElement && cover.control === control) return null
      // If the cover shows its own face at this point, one sees it there and means to press it.
      // Only its invisible rest is a fault.
      if (getFaces(cover).some((face) => holds(face, x, y))) return null
      // Looks at the containers of the cover, up to but not including the first that also contains
      // the control. If one of them is painted at this point, such as a bar that stays in place
      // while the page scrolls beneath, the control is hidden from sight and nobody tries to press
      // it there.
      for (let layer = cover.parentElement; layer && !layer.contains(control); layer = layer.parentElement)
        if (isPainted(layer) && holds(layer.getBoundingClientRect(), x, y)) return null
      return cover
    }
    // Prefers the label for assistive technology to the text, joins line breaks and indentation
    // into single spaces and cuts at 40 characters, so that each finding stays on one short line.
    const describe = ({ className, ariaLabel, textContent }: Element) =>
      `${className} "${(ariaLabel || textContent).trim().replace(/\s+/g, ' ').slice(0, 40)}"`
    // `flatMap` lets each control contribute either nothing or a single finding.
    const faults = [...document.querySelectorAll(controls)].flatMap((control) => {
      // Leaves out what can't be pressed or seen anyway. `opacityProperty` also excludes controls
      // that are fully transparent, such as a native field hidden behind a drawn one.
      if (control.closest('[inert]') || !control.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
        return []
      // Tests a grid of 4 × 3 = 12 points per face, all of them inside its edges. For a face of
      // 100 × 20 at the origin, these are x = 10, 40, 60, 90 and y = 4, 10, 16. Faces up to 2
      // pixels wide or high are passed over.
      for (const { left, top, width, height } of getFaces(control))
        for (const across of width > 2 && height > 2 ? [0.1, 0.4, 0.6, 0.9] : [])
          for (const down of [0.2, 0.5, 0.8]) {
            const cover = findCover(control, left + width * across, top + height * down)
            // The first covered point is enough: it ends the search for this control, including
            // its other faces.
            if (cover) return [`${describe(control)} lies under ${describe(cover)}`]
          }
      return []
    })
    // Rows of a list often have controls with the same classes and names, whose findings read
    // alike; they are merged into one.
    return [...new Set(faults)]
  })
  // Without this, whatever uses the page next would find it 3000 pixels high.
  await page.setViewportSize({ width, height })
  return found
}

/** The menu of the workspace, not that of a post. */
export const getPlaceMenu = (page: Page) =>
  page
    .locator('header', { has: page.getByRole('heading', { level: 1 }) })
    .getByRole('button', { name: 'Choisir une action' })
/**
 * Opens the menu through the heading of the page, where `press` would take the first button of
 * that name wherever it stands. The chosen action is then searched in the whole page.
 */
const manage = (name: string) => async (page: Page) => {
  await getPlaceMenu(page).click()
  await press(name)(page)
}

/** Chooses an action for a category or data feed in the tree. On phones the actions are in a menu. */
const inTree = (row: RegExp, action: string) => async (page: Page) => {
  // An item also contains the items nested in it, so the text of a feed matches its category's
  // item too. Outer items come first in the document; `last()` therefore gets the innermost one,
  // the row itself.
  const place = page
    .getByRole('listitem')
    .filter({ has: page.getByText(row) })
    .last()
  // Has to agree with the width at which the layout puts these actions into a menu. Otherwise the
  // click waits for a button that isn't there. The shortcuts on the home page use the same limit.
  const hasMenu = page.viewportSize()!.width < 600
  await place
    .getByRole('button', { name: hasMenu ? 'Choisir une action' : action })
    .first()
    .click()
  // Must be exact, since 'Modifier' alone would also match a longer name such as 'Modifier le data
  // feed', and several matches make the click fail.
  if (hasMenu) await page.getByRole('button', { name: action, exact: true }).click()
}

/** Chooses an action for the first row of a list. On a phone, the buttons of a row are in a menu. */
const inFirstRow = (action: string) => async (page: Page) => {
  // A locator is only a description and is resolved anew at each use. It can thus be made before
  // the menu opens and still find the button that appears in it.
  const button = page.getByRole('button', { name: action }).first()
  const first = page.locator('.row-actions button').first()
  // `isVisible` answers at once without waiting. If the list were still loading, the action would
  // seem to be hidden and the wrong branch would be taken.
  await first.waitFor()
  // Goes by what is visible and not by the width. If the action isn't shown, the first button of
  // the row is taken to be its menu; on a wide window this step is skipped.
  if (!(await button.isVisible())) await first.click()
  await button.click()
}

/** The page of a submission to a campaign. */
const toActivity =
  (kind: Submit['kind']) =>
  ({ campaigns }: RunningServer) =>
    `/dashboard/activities/home/view/${idOf(campaigns.submits.find((submit) => submit.kind === kind)!)}`
/**
 * Takes the first campaign marked as an event. If the data holds none, reading `id` throws before
 * any page is opened; the other lookups by kind, title or name behave the same way.
 */
const toLive = ({ campaigns }: RunningServer) =>
  `/campaigns/campaign/survey/${campaigns.all.find(({ is_event }) => Boolean(is_event))!.id}`

/** Finds an article by a word in its title. */
const toArticle =
  (word: string) =>
  ({ blog }: RunningServer) =>
    `/blog/${blog.articles.find(({ contents }) => contents[0].title.includes(word))!.id}/x`

/** The public pages for people whom a client has recommended. */
const toAnswer =
  (page: string) =>
  ({ store }: RunningServer) =>
    `/public/${page}?id=${store.collection<StoredClient>('sponsored_clients').find(({ status }) => status === 2)!.id}`

/** A feed whose first post has pictures. */
const windows = `/posts/category/2/workspace/${demoWorkspaces.windows}`

/**
 * The name has to match in full, so renaming a folder in the demo data means changing it here as
 * well.
 */
const folder =
  (name: string) =>
  ({ sharedDocuments }: RunningServer) =>
    `/shared/documents/${sharedDocuments.categories.find((each) => each.name === name)!.id}`
const binder =
  (title: string) =>
  ({ sharedDocuments }: RunningServer) => {
    // The address needs the category besides the article, and both come from the same record, so
    // they can't contradict each other.
    const { id, categoryId } = sharedDocuments.articles.find((each) => each.title === title)!
    return `/shared/documents/${categoryId}/article/${id}`
  }

/** All screens and dialogs that can be opened without preparing data. Add new ones here, each with its own name. */
export const screens: Screen[] = [
  { name: 'sign-in', path: '/login' },
  { name: 'forgotten password', path: '/login?view=reset' },
  { name: 'registration', path: '/login?view=registration' },
  { name: 'registration of an employee', path: '/login?view=registration', open: press(/matricule/) },
  { name: 'registration from outside', path: '/login?view=registration', open: press(/Je ne travaille pas/) },
  { name: 'instance chooser', path: '/welcome' },
  {
    name: 'new password',
    // Creates a token for this account when the address is worked out. It is known only to the
    // server that made it, so the address can't be written down as a constant.
    path: ({ sessions, people }) => `/reset/${sessions.createToken('reset', people.byName('employee@demo.test')!)}`,
  },
  { name: 'mailed link in an open account', who: 'employee', path: '/magic?user_token=secret' },

  { name: 'news feed', who: 'employee', path: '/posts' },
  {
    name: 'home of widgets on a phone',
    who: 'employee',
    path: '/posts',
    async open(page) {
      const button = page.getByRole('navigation').getByRole('button', { name: 'Raccourcis' })
      // On wider windows nothing is pressed and the entry shows the page as it is. Making the
      // locator beforehand does no harm, as it searches nothing until it is clicked.
      if (page.viewportSize()!.width < 600) await button.click()
    },
  },
  { name: 'news feed from outside', who: 'external', path: '/posts' },
  { name: 'category', who: 'employee', path: '/posts/category/1' },
  { name: 'workspace', who: 'employee', path: windows },
  { name: 'condensed feed', who: 'employee', path: '/stacked' },
  { name: 'essentials', who: 'employee', path: '/essentials' },
  { name: 'documents', who: 'employee', path: '/folders' },
  { name: 'documents of a workspace', who: 'employee', path: '/folders/category/3/workspace/11' },
  {
    name: 'menu of a folder',
    who: 'admin',
    path: '/folders/category/3/workspace/11',
    open: press('Choisir une action : Potager'),
  },
  {
    name: 'move a folder',
    who: 'admin',
    path: '/folders/category/3/workspace/11',
    open: press('Choisir une action : Potager', 'Déplacer le dossier'),
  },
  { name: 'calendar', who: 'employee', path: '/calendar' },
  { name: 'calendar of a workspace', who: 'employee', path: '/calendar/category/2/workspace/7' },
  { name: 'table', who: 'manager', path: '/tables/category/2/workspace/7?filters=created_at%3D12m' },
  { name: 'table without filters', who: 'employee', path: '/tables/category/2/workspace/7' },
  { name: 'tiles', who: 'employee', path: '/tile/category/2/workspace/6' },
  { name: 'tiles by status', who: 'employee', path: '/tile/category/2/workspace/7' },
  { name: 'scheduled posts', who: 'manager', path: '/posts/scheduled' },
  { name: 'review', who: 'manager', path: '/posts/review' },
  { name: 'reported comments', who: 'admin', path: '/posts/review?tab=comments' },
  { name: 'user menu', who: 'admin', path: '/posts', open: press('Ouvrir mon menu') },
  { name: 'sign-out', who: 'employee', path: '/posts', open: press('Ouvrir mon menu', 'Déconnexion') },
  { name: 'filter', who: 'employee', path: '/posts', open: press('Filtrer') },
  { name: 'choice of subscriptions', who: 'employee', path: '/posts', open: press('Filtrer', 'Gérer mes abonnements') },
  {
    name: 'settings of a workspace',
    who: 'manager',
    path: '/posts/category/1/workspace/1',
    open: manage('Modifier le data feed'),
  },
  {
    name: 'participants of a workspace',
    who: 'manager',
    path: '/posts/category/1/workspace/1',
    open: manage('Gérer les participants'),
  },
  { name: 'readers of a workspace', who: 'manager', path: '/posts/category/1/workspace/1', open: press(/abonnés$/) },
  { name: 'post menu', who: 'admin', path: '/posts', open: press('Choisir une action') },
  { name: 'tags of a post', who: 'employee', path: windows, open: press(/^Taguer/) },
  { name: 'removal of a post', who: 'admin', path: windows, open: choose("Supprimer l'actualité") },
  {
    name: 'who reacted',
    who: 'employee',
    path: windows,
    // Goes by the class instead of a name. The first such button in the page is taken, whichever
    // post it belongs to.
    open: (page) => page.locator('button.counter').first().click(),
  },
  {
    name: 'image viewer',
    who: 'employee',
    path: windows,
    open: (page) => page.locator('article .photo-grid button').first().click(),
  },
  { name: 'comment', who: 'employee', path: windows, open: press('Écrire un commentaire') },
  { name: 'composer: where to write', who: 'manager', path: '/posts', open: write },
  {
    name: 'composer: a post',
    who: 'manager',
    path: `/posts/category/1/workspace/${demoWorkspaces.news}`,
    open: write,
  },
  {
    name: 'composer: a form',
    who: 'manager',
    path: `/posts/category/2/workspace/${demoWorkspaces.visits}`,
    open: async (page) => {
      await write(page)
      // The name contains a typographic apostrophe, and a pattern is compared character by
      // character: with a straight one it would match nothing.
      await press(/Ce que j’ai vu/)(page)
    },
  },
  { name: 'own password', who: 'employee', path: '/posts?askChangePassword=true', isStart: true },

  { name: 'chats', who: 'employee', path: '/channels' },

  { name: 'campaigns', who: 'employee', path: '/campaigns/all/running' },
  { name: 'survey', who: 'employee', path: '/campaigns/survey/running', open: press('Répondre') },
  { name: 'quiz', who: 'employee', path: '/campaigns/product/running', open: press('Répondre') },
  { name: 'mail about a product', who: 'employee', path: '/campaigns/product/running', open: press('Offrir un arbre') },
  { name: 'referral', who: 'employee', path: '/campaigns/recruiting/running', open: press('Proposer une candidature') },
  { name: 'share of a campaign', who: 'employee', path: '/campaigns/social/running', open: press('Partager') },
  { name: 'podium', who: 'employee', path: '/campaigns/social/running', open: press('Voir mon classement') },
  { name: 'rules of a campaign', who: 'employee', path: '/campaigns/social/running', open: press(/points à gagner/) },
  { name: 'suggestion of a post', who: 'admin', path: '/posts', open: press('Suggérer une actualité') },
  {
    name: 'own suggestions',
    who: 'admin',
    path: '/posts',
    open: async (page) => {
      await press('Suggérer une actualité')(page)
      // `press` looks for buttons only, so an element with the role of a tab has to be addressed
      // separately.
      await page.getByRole('tab', { name: 'Suivre mes suggestions' }).click()
    },
  },

  { name: 'activities of campaigns', who: 'manager', path: '/dashboard/activities/home' },
  { name: 'management of campaigns', who: 'admin', path: '/dashboard/campaigns/home' },
  { name: 'management of missions', who: 'manager', path: '/dashboard/missions/home' },
  {
    name: 'campaigns of a kind with their participants',
    who: 'manager',
    path: '/dashboard/campaigns/social/closed',
    open: press(/^\d+ partages$/),
  },
  ...(['product', 'social', 'recruiting', 'survey', 'mission'] as const).map((type) => ({
    name: `contents of a ${type} campaign`,
    who: 'manager' as const,
    path: `/dashboard/campaigns/create?type=${type}`,
    open: press(/Contenu spécifique/),
  })),
  {
    name: 'settings of a campaign',
    who: 'manager',
    path: '/dashboard/campaigns/create?type=recruiting',
    open: press('Paramétrage'),
  },
  { name: 'application', who: 'manager', path: toActivity('application') },
  { name: 'opportunity', who: 'manager', path: toActivity('lead') },
  { name: 'results for managers', who: 'manager', path: toActivity('survey') },
  { name: 'live survey: the presenter', who: 'manager', path: toLive, open: press('Démarrer la diffusion') },
  { name: 'live survey: a participant', who: 'employee', path: toLive, open: press('Participer') },

  { name: 'blog', who: 'employee', path: '/blog' },
  { name: 'blog: a category', who: 'admin', path: '/blog?type=article&category=3' },
  { name: 'blog: nothing found', who: 'employee', path: '/blog/search?query=zzz' },
  { name: 'blog: menu of categories', who: 'employee', path: '/blog', open: press(/Toutes les catégories/) },
  { name: 'article of the blog', who: 'admin', path: toArticle('potager') },
  { name: 'gallery of the blog', who: 'employee', path: toArticle('vitrines') },
  { name: 'podcast of the blog', who: 'employee', path: toArticle('averse') },
  { name: 'public blog', path: '/public/blog' },
  { name: 'public article', path: toArticle('pluie') },

  { name: 'notifications', who: 'employee', path: '/notifications' },
  { name: 'latest notifications', who: 'admin', path: '/posts', open: press(/Notifications/) },

  {
    name: 'quick search',
    who: 'employee',
    path: '/posts',
    open: async (page) => {
      // Opens the search by its shortcut and not by a button, so this entry also depends on the
      // page handling that key combination.
      await page.keyboard.press('Control+f')
      await page.getByRole('dialog').getByRole('combobox').fill('ma')
      // Results come after the typing. Without waiting for the group of users, the dialog could be
      // examined while it is still empty.
      await page.getByRole('rowgroup', { name: /Utilisateurs/ }).waitFor()
    },
  },
  { name: 'best and newest results', who: 'employee', path: '/alt/search?query=serre' },
  { name: 'results of the search engine', who: 'employee', path: '/meili/search?query=serre' },
  { name: 'documents of the search engine', who: 'employee', path: '/meili/search?query=serre&tab=documents' },
  { name: 'results by criteria', who: 'employee', path: '/search/posts?q=serre' },
  { name: 'documents by criteria', who: 'employee', path: '/search/documents?q=plan' },
  { name: 'people by name', who: 'employee', path: '/search/users?q=ma' },

  { name: 'phonebook', who: 'employee', path: '/phonebook' },
  { name: 'phonebook as set up by administrators', who: 'employee', path: '/phonebook/v2' },
  { name: 'directory of accounts', who: 'external', path: '/directory' },
  { name: 'own profile', who: 'employee', path: '/me' },
  { name: 'own profile in a form', who: 'employee', path: '/me', open: press('Editer mon profil') },
  { name: 'badges', who: 'employee', path: '/me?tab=badges' },
  { name: 'preferences', who: 'employee', path: '/me?tab=preferences' },
  { name: 'subscriptions', who: 'employee', path: '/me?tab=subscriptions' },
  { name: "a colleague's profile", who: 'manager', path: '/user/5' },
  { name: 'what one has earned', who: 'employee', path: '/ranking' },
  { name: 'general ranking', who: 'employee', path: '/ranking', open: press(/classement général/) },

  { name: 'conversations', who: 'employee', path: '/channels' },
  { name: 'conversation', who: 'employee', path: '/channels/1' },
  { name: 'new conversation', who: 'employee', path: '/channels', open: press('Créer une discussion') },
  {
    name: 'forward',
    who: 'employee',
    path: '/channels/1',
    open: async (page) => {
      const last = page.locator('[data-message]').last()
      // A click waits until its button is visible but does nothing to make it appear, hence the
      // pointer is first moved over the message.
      await last.hover()
      await last.getByRole('button', { name: 'Choisir une action' }).click()
      // The menu of the message opens as a dialog here, and searching within it keeps the rest of
      // the page out.
      await page.getByRole('dialog').getByRole('button', { name: 'Transférer ce message' }).click()
    },
  },

  { name: 'resources space', who: 'employee', path: '/shared/documents' },
  {
    name: 'folder editor',
    who: 'manager',
    path: folder('Marque et communication'),
    open: press('Editer le dossier', 'Afficher les options avancées'),
  },
  {
    name: 'binder editor',
    who: 'manager',
    path: binder('Prendre la parole en ligne'),
    async open(page) {
      await press('Modifier le classeur', 'Afficher les options avancées')(page)
      // Goes one level deeper, to the first entry that can be edited. The colon in the pattern
      // matters, as it tells these buttons from 'Modifier le classeur', which was pressed before.
      await page
        .getByRole('dialog')
        .getByRole('button', { name: /^Modifier : / })
        .first()
        .click()
    },
  },
  {
    name: 'resource editor',
    who: 'manager',
    path: binder('Prendre la parole en ligne'),
    open: press('Ajout direct de ressources', 'Ajouter un autre type de ressource'),
  },
  {
    name: 'resource import',
    who: 'manager',
    path: binder('Prendre la parole en ligne'),
    open: press('Ajout direct de ressources', 'Import de masse via un fichier .zip'),
  },
  { name: 'folder of resources', who: 'admin', path: folder('Marque et communication') },
  { name: 'latest resources', who: 'employee', path: folder('Caisse'), open: press(/mises à jour/) },
  { name: 'binder of resources', who: 'admin', path: binder('Fleurs et plantes') },
  { name: 'binder with a long text', who: 'employee', path: binder('Logo et couleurs') },
  {
    name: 'notification about resources',
    who: 'admin',
    path: binder('Fleurs et plantes'),
    open: press('Options', 'Envoyer une notification push', 'Envoyer'),
  },
  {
    name: 'choice of shared documents',
    who: 'manager',
    path: `/posts/category/1/workspace/${demoWorkspaces.news}`,
    open: async (page) => {
      await write(page)
      // Walks down the collection step by step, from folder to binder; the picture is then chosen
      // by its title. All three names come from the demo data and have to change along with it.
      await press('Choisir dans la collection de visuels', /Jardin et extérieur/, /Fleurs et plantes/)(page)
      await press('Massif de printemps')(page)
    },
  },

  { name: 'mission inbox', who: 'manager', path: '/missions/dashboard/inbox' },
  { name: 'mission tracking', who: 'manager', path: '/missions/dashboard/tracking' },
  { name: 'figures of the stores', who: 'manager', path: '/missions/dashboard/stores' },
  { name: 'regional managers', who: 'manager', path: '/missions/dashboard/managers' },
  { name: 'photo library', who: 'manager', path: '/missions/dashboard/photo-library' },
  {
    name: 'mission',
    who: 'employee',
    // Searches by title, so the entry doesn't depend on the order in which missions are stored or
    // on their ids.
    path: ({ missions }) =>
      `/open-mission?missionid=${missions.all.find(({ title }) => title === 'Vitrine de saison')!.id}`,
  },

  { name: 'management of the blog', who: 'admin', path: '/blog/admin' },
  { name: 'new article', who: 'admin', path: '/blog/admin', open: press('Nouvel article') },
  { name: 'article in its editor', who: 'admin', path: '/blog/admin', open: inFirstRow('Éditer') },
  { name: 'categories of the blog', who: 'admin', path: '/blog/admin?tab=categories' },
  { name: 'category in its form', who: 'admin', path: '/blog/admin?tab=categories', open: inFirstRow('Editer') },
  { name: 'accounts', who: 'admin', path: '/admin/users' },
  {
    name: 'account in its form',
    who: 'admin',
    path: '/admin/users?letter=B',
    open: inFirstRow("Modifier l'utilisateur"),
  },
  { name: 'new account', who: 'admin', path: '/admin/users', open: press('Ajouter un utilisateur') },
  { name: 'who sees no lists of people', who: 'admin', path: '/admin/hide-list-users' },
  { name: 'profile fields', who: 'admin', path: '/admin/profile' },
  { name: 'profile field', who: 'admin', path: '/admin/profile', open: press(/^Ajouter/) },
  { name: 'brands', who: 'admin', path: '/admin/brands' },
  { name: 'brand', who: 'admin', path: '/admin/brands', open: press(/^Ajouter/) },
  { name: 'tips of the home page', who: 'admin', path: '/admin/tips' },
  { name: 'event of the home page', who: 'admin', path: '/admin/events', open: press(/événement/i) },
  { name: 'ambassador of the month', who: 'admin', path: '/admin/ambassadors' },
  { name: 'badges by category', who: 'admin', path: '/admin/achievements' },
  { name: 'badge in its form', who: 'admin', path: '/admin/achievements', open: press(/^Ajouter un badge/) },
  { name: 'tracks', who: 'admin', path: '/admin/tracks' },
  { name: 'track in its form', who: 'admin', path: '/admin/tracks', open: press('Ajouter un track') },
  { name: 'help pages in the back office', who: 'admin', path: '/admin/helpdesk/articles' },
  { name: 'help page in its form', who: 'admin', path: '/admin/helpdesk/articles', open: press('Créer un article') },
  { name: 'categories of the help pages', who: 'admin', path: '/admin/helpdesk/categories' },
  { name: 'home screen in its form', who: 'admin', path: '/admin/helpdesk/homescreens', open: press(/^Ajouter/) },
  { name: 'folders of the resources', who: 'admin', path: '/admin/shared-documents/categories' },
  { name: 'binders of the resources', who: 'admin', path: '/admin/shared-documents/articles' },
  { name: 'words of the interface', who: 'admin', path: '/admin/translations' },
  { name: 'data protection', who: 'admin', path: '/admin/rgpd' },
  { name: 'exports as PDF', who: 'admin', path: '/admin/exports-pdf' },
  { name: 'state of the server', who: 'admin', path: '/admin/variables' },
  { name: 'queries', who: 'admin', path: '/admin/queries' },
  { name: 'commands', who: 'admin', path: '/admin/commands' },
  { name: 'logs', who: 'admin', path: '/admin/logs' },
  { name: 'note of the super-administrators', who: 'admin', path: '/admin/snippets' },
  { name: 'import of missions', who: 'admin', path: '/admin/import-missions' },
  { name: 'forms', who: 'admin', path: '/admin/forms' },
  { name: 'form in its editor', who: 'admin', path: '/admin/forms/edit/3', open: press('Modifier Rayons visités') },
  { name: 'queue of posts to moderate', who: 'admin', path: '/admin/review' },
  { name: 'queue of comments to moderate', who: 'admin', path: '/admin/review?tab=comments' },
  { name: 'shared tags', who: 'admin', path: '/admin/tags' },
  { name: 'shared tag in its form', who: 'admin', path: '/admin/tags', open: press('Ajouter un tag partagé') },
  { name: 'triggers', who: 'admin', path: '/admin/triggers' },
  {
    name: 'trigger in its form',
    who: 'admin',
    path: '/admin/triggers',
    open: async (page) => {
      await press('Ajouter un trigger')(page)
      // The field is only clicked and nothing is typed: the form is then picked from the dialog.
      // 'Nature' comes last, as it is pressed for the form chosen there.
      await page.getByRole('searchbox', { name: 'Rechercher un formulaire' }).click()
      await page.getByRole('dialog').getByRole('button', { name: 'Incident' }).first().click()
      await press('Nature')(page)
    },
  },
  { name: 'help pages', who: 'employee', path: '/helpdesk' },
  { name: 'help pages of a category', who: 'employee', path: '/helpdesk/articles/1' },
  { name: 'help page', who: 'employee', path: '/helpdesk/article/3' },

  { name: 'publication tracks', who: 'employee', path: '/slots' },
  { name: 'slots of a week', who: 'employee', path: '/slots?track=1' },
  { name: 'slots and posts to moderate', who: 'manager', path: '/slots?track=2', open: press('Vue administrateur') },
  { name: 'slot', who: 'employee', path: '/slots?track=1', open: press(/^Détails/) },
  { name: 'slot of somebody else', who: 'manager', path: '/slots?track=2', open: press(/^Détails/) },
  { name: 'booking of a slot', who: 'employee', path: '/slots?track=2', open: press('Réserver le créneau') },
  {
    name: 'slot for somebody',
    who: 'manager',
    path: '/slots?track=2&status=free',
    open: press(/^Détails/, /^Assigner/),
  },
  { name: 'move of a slot', who: 'manager', path: '/slots?track=2', open: press(/^Détails/, 'Déplacer le créneau') },

  { name: 'content tree', who: 'admin', path: '/admin/tree?cId=1' },
  { name: 'category of the content tree', who: 'admin', path: '/admin/tree', open: inTree(/^Vie/, 'Modifier') },
  { name: 'settings of a data feed', who: 'admin', path: '/admin/tree?cId=2', open: inTree(/^Travaux/, 'Modifier') },
  ...['Gérer les statuts', 'Gérer les réactions', 'Gérer les suivis', 'Importer des données'].map((tool): Screen => ({
    name: `data feed: ${tool}`,
    who: 'admin',
    path: '/admin/tree?cId=2',
    // The tools are reached through the form of the feed, so each of these entries first opens it
    // in the tree and then presses its own button. As the name of the entry contains the tool, the
    // four stay distinct.
    open: async (page) => {
      await inTree(/^Travaux/, 'Modifier')(page)
      await press(tool)(page)
    },
  })),
  {
    name: 'participants of a data feed',
    who: 'admin',
    path: '/admin/tree?cId=2',
    open: inTree(/^Travaux/, 'Gérer les participants'),
  },
  { name: 'levels and their rules', who: 'admin', path: '/admin/levels', open: press('Afficher les détails') },
  { name: 'rule for levels', who: 'admin', path: '/admin/levels', open: press('Ajouter une règle') },
  { name: 'every level', who: 'admin', path: '/admin/levels/stats' },
  { name: 'user groups', who: 'admin', path: '/admin/organizational-units' },
  { name: 'user group', who: 'admin', path: '/admin/organizational-units', open: press(/^Ajouter/) },
  { name: 'anchors of the springboard', who: 'admin', path: '/admin/springboard' },
  { name: 'widget in its form', who: 'admin', path: '/admin/widgets/3', open: inFirstRow('Éditer') },
  { name: 'clicks on a widget', who: 'admin', path: '/admin/widgets/3', open: inFirstRow('Stats') },
  { name: 'look of a menu', who: 'admin', path: '/admin/navbar-widgets/2?tab=options' },
  { name: 'groups of a rule', who: 'admin', path: '/admin/groups', open: press('Détails') },
  { name: 'directories', who: 'admin', path: '/admin/directory-configs' },
  { name: 'directory', who: 'admin', path: '/admin/directory-configs', open: press(/^Ajouter/, /^Ajouter un level/) },
  { name: 'staff lists', who: 'admin', path: '/admin/import-employees', open: press('Voir les salariés importés') },
  { name: 'staff list', who: 'admin', path: '/admin/import-employees', open: press('Modifier') },
  { name: 'figures of everybody', who: 'admin', path: '/metrics' },
  { name: 'figures of a group', who: 'admin', path: '/metrics/ou?id=2' },
  { name: 'dashboard of figures', who: 'admin', path: '/metrics/dashboard' },
  { name: 'figures of the levels', who: 'admin', path: '/metrics/levels' },
  { name: 'figures of a level', who: 'admin', path: '/metrics/level?id=104' },
  { name: 'figures of the data feeds', who: 'admin', path: '/metrics/ws' },
  { name: 'figures of the tags', who: 'admin', path: '/metrics/tags' },
  { name: 'readings of the blog', who: 'admin', path: '/metrics/blog' },
  { name: 'ranking of the users', who: 'admin', path: '/stats' },
  { name: 'platform settings', who: 'admin', path: '/admin/settings' },
  { name: 'settings of a user group', who: 'admin', path: '/admin/settings?ou=2' },

  { name: 'recommendations of clients', who: 'employee', path: '/palvoren' },
  { name: 'recommendation by a client', who: 'employee', path: '/palvoren?add=1' },
  { name: 'lead', who: 'employee', path: '/palvoren/lead?id=4', open: press('Changer le statut') },
  { name: 'transfer of a lead', who: 'employee', path: '/palvoren/lead?id=4', open: press('Transférer le lead') },
  { name: 'figures of recommendations', who: 'manager', path: '/palvoren/metrics?period=last_month' },
  { name: 'answer to a recommendation', path: toAnswer('landing') },
  { name: 'refusal of a recommendation', path: toAnswer('refuse/sponsor') },
  { name: 'sponsorship programmes', who: 'admin', path: '/admin/sponsorship-client' },
  { name: 'sponsorship programme', who: 'admin', path: '/admin/sponsorship-client', open: press(/^Ajouter/) },
]
