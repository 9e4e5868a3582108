/*
 * Loads what the pickers of the widget editor offer, such as workspaces, tags or icons. getChoices
 * finds the loader for a kind, sends it as a request and keeps that request in a map, so that
 * fields of the same kind share it until forgetChoices empties the map. The loaders turn differing
 * records into Choice objects and may add a function that names the group of an option. The last
 * two functions put a choice into words.
 */
import { loadIconSet } from '@/assets/icons'
import { Navbar } from '@/core/navbar/navbar'
import { loadPart } from '@/core/parts'
import { sendRequest, type Request } from '@/core/request'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { Campaigns } from '@/services/campaigns/campaigns'
import { Blog } from '@/services/knowledge/blog/blog'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { Ambassadors } from '@/services/people/ambassador'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Tags } from '@/services/posts/tags/tags'
import type { WidgetPicker } from '@/services/widgets/settings/records'
import { isArchived } from '@/services/workspaces/archived'
import { Categories } from '@/services/workspaces/categories/categories'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/** What a widget stores of a choice. */
export interface Choice {
  /**
   * An id for most records, but the name itself for icons and routes.
   */
  value: unknown
  name?: string
  category?: { id: number }
  /** Of an ambassador: what they are praised for, and who they are. */
  criterion?: string
  user?: { value: number; name: string; score: number; image_profile_name?: string | null }
}

/**
 * Without groupOf, the options form one flat list.
 */
interface Choices {
  options: Choice[]
  groupOf?: (option: Choice) => string
}

/**
 * Takes a single parameter, so it can be given to map directly; records with a title instead of a
 * name are converted by their loaders first.
 */
const toChoice = ({ id, name }: { id?: number; name: string }): Choice => ({ value: id, name })
const list = (options: Choice[]): Choices => ({ options })

async function loadFeeds(): Promise<Choices> {
  // Archived workspaces are left out, and so are categories that have no others.
  const workspaces = (await WorkspaceAdministration.getAllWorkspaces()).filter((workspace) => !isArchived(workspace))
  const categories = new Map(workspaces.map(({ category }) => [category?.id, category?.name]))
  return {
    options: workspaces.map(({ id, name, category }) => ({
      ...(category && { category: { id: category.id } }),
      ...toChoice({ id, name }),
    })),
    // Options carry just the id of their category, and the name is looked up here. Workspace 9 in
    // category 4, 'News', gives category { id: 4 } and value 9, and its group is 'News'. Without a
    // category, or with an unknown one, the group is empty.
    groupOf: ({ category }) => (category && categories.get(category.id)) ?? '',
  }
}

async function loadAmbassadors(): Promise<Choices> {
  const suggestions = await Ambassadors.getSuggestions()
  // Each detail becomes an option of its own: somebody with two details appears twice, and
  // somebody with none not at all.
  const options = suggestions.flatMap(({ user, score, details = [] }) => {
    const { id, first_name, last_name, image_profile_name } = user
    const person = { value: id, name: `${first_name} ${last_name}`, score, image_profile_name }
    return details.map((detail) => ({ ...detail, user: person }))
  })
  // The assertions hold because each option built above has a user.
  return { options, groupOf: ({ user }) => `${user!.name} (Score: ${user!.score} ★)` }
}

/** Tells places apart that have the same name. */
const meanings: Record<string, string> = {
  'auth.phonebook': 'UI_EMPLOYEES',
  'auth.directory.list': 'UI_OF_ACCOUNTS',
  'auth.metrics.global': 'UI_FOR_THE_WHOLE_PLATFORM',
  'auth.metrics.dashboard': 'UI_DASHBOARD',
  'auth.metrics.levels': 'UI_BY_LEVEL_LABEL',
  'auth.blog.articles': 'UI_PEOPLE_WHO_SIGNED',
  'public.blog.articles': 'UI_FOR_VISITORS',
}

/** The places that a shortcut can lead to, named as administrators know them. */
function getRoutes() {
  // Stands in for the real navigation bar, as labels may depend on it: nobody signed in, no phone,
  // a preview.
  const bar = { user: null, isPhone: () => false, isPreview: true, directoryLabel: null }
  return Navbar.getStates().map(({ name, navbar }) => {
    // The label for administrators comes first, then the one in the bar, and last the name of the
    // state.
    const label = navbar.getAdminLabel?.() ?? navbar.getLabel?.(bar as never) ?? name
    // Evens out capitals: 'MY FEED' becomes 'My feed'.
    const text = label.charAt(0).toUpperCase() + label.slice(1).toLowerCase()
    return { name: meanings[name] ? `${text} ${t(meanings[name])}` : text, value: name }
  })
}

const loaders: Partial<Record<WidgetPicker, () => Promise<Choices>>> = {
  organizationUnits: async () => list((await OrganizationalUnits.getAll()).map(toChoice)),
  campaigns: async () =>
    list(
      (await Campaigns.getAllRunning(1, 'all', false)).campaigns.map(({ id, title }) => toChoice({ id, name: title })),
    ),
  blogArticles: async () =>
    list(
      (await Blog.getPublishedBlogArticles(true)).map((article) =>
        toChoice({ id: article.id, name: Blog.getTitle(article) ?? '' }),
      ),
    ),
  categoryBlogArticles: async () =>
    list(
      (await Blog.getBlogCategories()).map((category) =>
        toChoice({ id: category.id, name: Blog.getLocalizedCategoryTitle(category) ?? '' }),
      ),
    ),
  feeds: loadFeeds,
  categories: async () => list((await Categories.getAllCategories()).map(toChoice)),
  tags: async () => list((await Tags.getAllAdminTags()).map(toChoice)),
  sharedDocumentCategories: async () => list((await SharedDocuments.getAllCategoriesSimple()).map(toChoice)),
  // The icon set is loaded on demand, and the name serves as both label and stored value.
  icons: async () =>
    list((await loadPart(loadIconSet)).icons.map(({ properties: { name } }) => ({ name, value: name }))),
  routes: async () => list(getRoutes()),
  ambassador: loadAmbassadors,
}

/**
 * Keeps requests rather than answers, so that a second field asking meanwhile joins the one under
 * way.
 */
const requests = ofPerson(new Map<string, Request<Choices>>())

/** Asked for when a field first offers them, and once for all fields of the editor. */
export function getChoices(kind: WidgetPicker) {
  const known = requests.get(kind)
  // A failed request isn't reused: the next call sends a new one and puts it in its place.
  if (known && !known.failure) return known
  // The kind must have an entry in loaders, whose type allows for kinds without one.
  const request = sendRequest(loaders[kind]!)
  requests.set(kind, request)
  return request
}

/** Who opens the editor again finds what there is by then. */
export const forgetChoices = () => requests.clear()

/**
 * The stored value has no fixed type, hence the conversion; a choice without a criterion gives an
 * empty text.
 */
export const describeAmbassador = ({ criterion, value }: Choice) =>
  criterion ? Ambassadors.describe({ criterion, value: Number(value) }) : ''

/**
 * Ambassadors are named with what they are praised for. Others show their name, or their value if
 * they have none: { value: 12 } gives '12'.
 */
export const getChoiceText = (choice: Choice) =>
  choice.user ? `${choice.user.name} ${t('UI_FOR')} ${describeAmbassador(choice)}` : String(choice.name ?? choice.value)
