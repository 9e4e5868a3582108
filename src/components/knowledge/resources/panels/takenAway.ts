import { isFirstChosen, warning } from '@/core/alert/questions'
import { runConcurrently } from '@/core/concurrency'
import { nameSome } from '@/core/translations/nameSome'
import { t, tHtml } from '@/core/translations/translate'
import { sendFresh } from '@/core/sending/writes'
import { ifReadable } from '@/services/actions'
import {
  findWithin,
  ResourceEditing,
  toArticleModel,
  toCategoryModel,
  type ArticleModel,
  type CategoryModel,
} from '@/services/knowledge/resources/editing'
import type { ResourceArticle, ResourceCategory } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

/** What lies in a folder, and stays open to groups that lose the folder. */
export interface StillOpen {
  isTaken: (unitId: string) => boolean
  folders: ResourceCategory[]
  binders: ResourceArticle[]
}

type Targeted = Pick<ResourceArticle, 'organizational_units'>

/** The groups that lose a folder or binder, if any: without a group of its own, it is for all. */
function findTaken(before: string[], after: string[]) {
  const isTaken = (id: string) => !after.includes(id) && (!before.length || before.includes(id))
  return after.length && (!before.length || before.some(isTaken)) ? isTaken : null
}
const namesOf = (records: Targeted[], isTaken: StillOpen['isTaken']) =>
  records.flatMap(({ organizational_units: units = [] }) =>
    units.flatMap(({ id, name }) => (isTaken(`${id}`) ? name : [])),
  )

/** Whether these are to close as well; the promise rejects when somebody closes the question. */
const areToClose = (groups: Iterable<string>, names: string[]) =>
  isFirstChosen({
    title: t('UI_CONTENT_STAYS_OPEN'),
    text: tHtml('UI_CONTENT_STAYS_OPEN_TEXT', { groups: nameSome([...groups]), names: nameSome(names) }),
    button: warning('UI_CLOSE_TOO'),
    cancelButtonLabel: t('UI_LEAVE_OPEN'),
  })

/** Before a folder is taken from groups: says what stays open to them in it, and returns that if it is to close as well. */
export async function findToClose(folder: CategoryModel, before: string[]): Promise<StillOpen | null> {
  const isTaken = folder.id ? findTaken(before, folder.organizational_units) : null
  if (!isTaken) return null
  const groups = new Set<string>()
  const folders: ResourceCategory[] = []
  const binders: ResourceArticle[] = []
  function areOpen(records: Targeted[]) {
    const names = namesOf(records, isTaken!)
    for (const name of names) groups.add(name)
    return names.length > 0
  }
  // Somebody may look after a folder without reading all that others keep in it.
  const within = findWithin(await ResourceEditing.getAllCategories(), folder.id)
  await runConcurrently([...within].map(Number), 4, async (id) => {
    const found = await ifReadable(SharedDocuments.getCategory(id))
    if (found && id !== folder.id && areOpen([found])) folders.push(found)
    for (const { id: binderId } of found?.articles ?? []) {
      const binder = await ifReadable(SharedDocuments.getArticle(binderId))
      if (binder && areOpen([binder, ...(binder.resources ?? [])])) binders.push(binder)
    }
  })
  const names = [...folders.map(({ name }) => name), ...binders.map(({ title }) => title)]
  return names.length && (await areToClose(groups, names)) ? { isTaken, folders, binders } : null
}

/** Likewise for a binder, whose resources are part of its form. */
export async function closeResources(binder: ArticleModel, before: string[]) {
  const isTaken = binder.id ? findTaken(before, binder.organizational_units) : null
  const open = (binder.resources ?? []).filter((each) => isTaken && namesOf([each], isTaken).length)
  if (!isTaken || !open.length) return
  const labels = open.map(({ label }) => label ?? '')
  if (!(await areToClose(new Set(namesOf(open, isTaken)), labels))) return
  for (const entry of binder.shared_document_article_resources)
    entry.organizational_units = narrow(entry.organizational_units, isTaken, binder.organizational_units)
}

/** What would be for nobody else is for the groups around it. */
function narrow(units: string[], isTaken: StillOpen['isTaken'], around: string[]) {
  const left = units.filter((id) => !isTaken(id))
  return left.length || !units.length ? left : [...around]
}

/** Takes these groups from what lies in the folder. */
export async function close({ isTaken, folders, binders }: StillOpen, { organizational_units: around }: CategoryModel) {
  const toNarrow = <Model extends { organizational_units: string[] }>(model: Model): Model => ({
    ...model,
    organizational_units: narrow(model.organizational_units, isTaken, around),
  })
  // Each as it is by now: colleagues may be at work there too.
  for (const { id } of folders)
    await ResourceEditing.saveCategory(toNarrow(toCategoryModel(await SharedDocuments.getCategory(id))))
  for (const { id } of binders) {
    const binder = toNarrow(toArticleModel(await SharedDocuments.getArticle(id)))
    const entries = binder.shared_document_article_resources.map(toNarrow)
    await sendFresh(() => ResourceEditing.saveArticle({ ...binder, shared_document_article_resources: entries }))
  }
}
