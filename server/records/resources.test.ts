import { afterAll, beforeAll, expect, it } from 'vitest'
import { demoWorkspaces } from '../demo/workspaces'
import { type Visitor, startServer } from '../testing'

let started: Awaited<ReturnType<typeof startServer>>
let employee: Visitor, manager: Visitor, owner: Visitor
beforeAll(async () => {
  started = await startServer()
  employee = await started.visitor('employee@demo.test')
  manager = await started.visitor('manager@demo.test')
  owner = await started.visitor('anais.morvan@orival.test')
})
afterAll(() => started.server.close())

const categoryOf = (name: string) => started.server.sharedDocuments.categories.find((each) => each.name === name)!
const articleOf = (title: string) => started.server.sharedDocuments.articles.find((each) => each.title === title)!
const resourceOf = (label: string) => started.server.sharedDocuments.resources.find((each) => each.label === label)!
const addressOf = (label: string) => `/download/attachments/${resourceOf(label).attachmentId}/internal.json`

it('shows each part to those whom it is meant for, wherever they ask', async () => {
  const [closed, { id }] = [categoryOf('Achats et tarifs'), resourceOf('Grille des salaires')]
  for (const [visitor, status] of [
    [employee, 403],
    [manager, 200],
  ] as const) {
    expect((await visitor.get(`/shared/documents/categories?categoryId=${closed.id}&palvoren=false`)).status).toBe(
      status,
    )
    expect((await visitor.get(addressOf('Budget des achats'))).status).toBe(status)
    const { body } = await visitor.get(`/shared/documents/article/${articleOf('Congés et paie').id}`)
    expect(body.resources.some((resource: { id: number }) => resource.id === id)).toBe(status === 200)
    const found = await visitor.get('/shared/documents/search/grille')
    expect(found.body.resources).toHaveLength(status === 200 ? 1 : 0)
  }
})

it('lists the folders for recommendations wherever they lie', async () => {
  const inner = categoryOf('Jardin et extérieur')
  started.server.sharedDocuments.categories.update(inner.id, { is_for_palvoren: true })
  const { body } = await employee.get('/shared/documents/categories?palvoren=true')
  const parents = body.map(({ id, parent }: { id: number; parent: { id: number } | null }) => [id, parent?.id])
  expect(parents).toEqual([
    [inner.id, inner.parentId],
    [categoryOf('Nos partenaires et nos clients').id, undefined],
  ])
})

it('lets owners of a binder change it, and administrators what lies directly in their folder', async () => {
  const push = (visitor: Visitor, kind: string, id: number) =>
    visitor.post(`/shared/documents/push/${kind}/${id}`, { title: 'Nouveau', content: 'À voir' })
  const binder = articleOf('Fleurs et plantes').id
  expect((await push(employee, 'article', binder)).status).toBe(403)
  expect((await push(owner, 'article', binder)).status).toBe(200)
  expect((await push(owner, 'category', categoryOf('Jardin et extérieur').id)).status).toBe(403)
  // The manager can edit the first folder, but not the one two levels below.
  expect((await push(manager, 'category', categoryOf('Collection de visuels').id)).status).toBe(200)
  const inner = categoryOf('Jardin et extérieur')
  expect((await push(manager, 'category', inner.id)).status).toBe(403)
  // The page of the first one lists it, and lets them change it.
  const { body } = await manager.get(`/shared/documents/category/${inner.id}`)
  const category = { ...body, parent: String(inner.parentId) }
  expect((await employee.post('/shared/documents/categories', { category })).status).toBe(403)
  expect((await manager.post('/shared/documents/categories', { category })).status).toBe(200)
  // Its binders would go with it.
  const { body: binders } = await manager.get('/all/shared/documents/articles')
  expect(binders.some((each: { category: { id: number } }) => each.category.id === inner.id)).toBe(true)
})

it('protects in a post what is protected in the space', async () => {
  const share = async (label: string) => {
    const { id } = resourceOf(label)
    const form = { content: label, workspace_id: demoWorkspaces.garden, shared_resources: [{ id }] }
    return (await employee.post('/posts', form)).body.post
  }
  const { attachments, security_level } = await share('Comprendre ma fiche de paie')
  expect([attachments.length, security_level]).toEqual([1, 3])
  expect((await manager.get(`/download/attachments/${attachments[0].id}/internal.json`)).body[0]).toMatch(/^\/9j/)
  expect((await share('Tarifs de l’année')).attachments).toEqual([])
})

it('keeps what others have done to a binder while its form was open', async () => {
  const { id, categoryId } = articleOf('Modèles de documents')
  const { body: binder } = await manager.get(`/shared/documents/article/${id}`)
  const [first, second, third] = binder.resources
  const save = (entries: object[]) =>
    manager.post('/shared/documents/articles', {
      article: { ...binder, category: String(categoryId), shared_document_article_resources: entries },
    })
  const admin = await started.visitor('admin@demo.test')
  await admin.post('/shared/documents/resource', { resource: { ...first, articleId: id, label: 'Changée' } })
  await admin.post('/shared/documents/resource', {
    resource: { articleId: id, type: 'link', label: 'Ajoutée', link: 'https://www.orival.test' },
  })
  await admin.request('DELETE', `/api/shared/documents/resource/${second.id}`)

  expect((await save([first, { label: 'Sans genre' }])).status).toBe(400)
  expect(resourceOf(third.label)).toBeDefined()
  expect((await save([{ ...first, position: 7 }, second])).status).toBe(200)
  const { body: saved } = await manager.get(`/shared/documents/article/${id}`)
  const read = ({ label, position, attachment }: typeof first) => [label, position, Boolean(attachment)]
  expect(saved.resources.map(read)).toEqual([
    ['Ajoutée', 0, false],
    ['Changée', 7, true],
  ])
})

it('takes everything along that lies in a folder', async () => {
  const { sharedDocuments: space, files } = started.server
  const admin = await started.visitor('admin@demo.test')
  const file = resourceOf('Mur témoin').attachmentId!
  await admin.request('DELETE', `/api/shared/documents/categories/${categoryOf('Vendre et accueillir').id}`)
  expect([articleOf('Conseiller une couleur'), resourceOf('Mur témoin'), files.attachments.get(file)]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
  expect(space.categories.filter(({ parentId }) => Boolean(parentId && !space.categories.get(parentId)))).toEqual([])
})
