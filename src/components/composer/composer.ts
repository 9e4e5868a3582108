import { reactive } from 'vue'
import type { ComposerPreset } from '@/core/navbar/actions'
import { quietly } from '@/core/http'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { releaseTyping } from '@/core/modal/typingAhead'
import { onlyLatest } from '@/core/request'
import { toId } from '@/core/router/params'
import { Route } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { getUserName } from '@/presentation/userName'
import { openCover } from '@/services/composer/covers'
import { withoutSlot, type EditedPost, type SlotForm } from '@/services/composer/records'
import { findWritable, type WritableCategory } from '@/services/composer/writableWorkspaces'
import { copyRecord } from '@/services/copyRecord'
import type { Post } from '@/services/posts/records'
import { Slot } from '@/services/slots/slots'
import { fillForm } from '@/services/composer/answers'
import { presetForm } from '@/services/posts/form'
import type { Workspace } from '@/services/workspaces/records'
import type { Collection, TreeNode, WorkspaceNode } from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'

type StepName = 'category' | 'workspace' | 'slot' | 'form'

/** Its texts are translation keys. */
interface ComposerStep {
  slug: StepName
  title: string
  subtitle: string
}

const title = 'MODAL_COMPOSER_MAIN_TITLE'
const steps: ComposerStep[] = [
  { slug: 'category', title, subtitle: 'MODAL_COMPOSER_SELECT_CATEGORY' },
  { slug: 'workspace', title, subtitle: 'MODAL_COMPOSER_SELECT_WORKSPACE' },
  { slug: 'slot', title, subtitle: 'MODAL_COMPOSER_SELECT_SLOT' },
  { slug: 'form', title: 'MODAL_COMPOSER_FORM_TITLE', subtitle: 'MODAL_COMPOSER_FORM_SUBTITLE' },
]

/** More of them are chosen by their category first. */
const fewWorkspaces = 8

/** What a copy of a post begins with. */
function copyPost(post: Post): EditedPost {
  const { content = null, link = null, blog_article = null, campaign = null, event = null } = post
  const { attachments = [], images = [], shared_resources, security_level = 0, stacked_attachment } = post as EditedPost
  const attach_campaign = Boolean(campaign)
  const article = blog_article
  const copy = copyRecord<EditedPost>({
    content,
    link,
    blog_article,
    article,
    attach_article: Boolean(article),
    attach_campaign,
    campaign,
    event,
    attachments,
    images,
    shared_resources,
    security_level,
    targetUsers: [],
    stacked_attachment,
  })
  if (post.id) openCover(copy)
  return copy
}

const latest = onlyLatest()

/** Leads to the form of a new post, through the steps that are still open: its category, workspace and slot. */
class ComposerService {
  steps = steps
  enabledSteps = steps
  currentStepIndex = 0
  category: WritableCategory | null = null
  workspace: Workspace | null = null
  slot: SlotForm | null = null
  form: EditedPost = {}
  isReview = false
  /** Somebody has come for what they had written. */
  resumes = false
  writableWorkspaces: WorkspaceNode[] = []
  writableWorkspacesByCategories: WritableCategory[] = []
  currentFolder: number | null = null
  /** Whether the editor knows all that it needs of the workspace. */
  formState: 'loading' | 'ready' | 'failed' = 'loading'
  /** The tree may be hours old: what it says of the workspace opens the form, and this corrects it. */
  newest: Promise<Workspace> | null = null
  /** What the form holds before somebody writes: nothing, or the copy of a post. */
  private start: EditedPost = {}

  show(options: ComposerPreset = {}) {
    return latest(this.beforeShow(), (isReady) => (isReady ? this.open(options) : releaseTyping('composer')))
  }

  private open(options: ComposerPreset) {
    const { post, fromPost, slot, category, workspace, isReview = false, resumes = false } = options
    this.resumes = resumes
    if (isReview) releaseTyping('composer') // it shows the text, and takes none
    if (slot) this.startWithSlot(slot as SlotForm)
    else {
      this.enableSteps(['category', 'workspace', 'form'])
      if (post) this.startWithPost(post as Post, isReview)
      else if (fromPost) this.form = copyRecord((this.start = copyPost(fromPost as Post)))
      else if (category) this.startWithCategory(category.value)
      else if (workspace) this.setWorkspaceById(workspace.category?.id, workspace.value)
      else this.startHere()
    }
    Modal.open('composer')
  }

  /** Returns whether the places are known; the request has told why when they aren't. */
  async beforeShow() {
    this.reset()
    this.showPrevious(false)
    if (this.writableWorkspaces.length) return true
    try {
      this.init(await Tree.getTree())
      return true
    } catch (failure) {
      if (failure instanceof Error) throw failure
      return false
    }
  }

  init(tree: Collection<TreeNode> | null) {
    if (tree) Object.assign(this, findWritable(tree))
  }

  reset(isFull = false) {
    Object.assign(this, {
      isReview: false,
      resumes: false,
      enabledSteps: steps,
      currentStepIndex: 0,
      currentFolder: null,
    })
    Object.assign(this, { category: null, workspace: null, slot: null, form: {}, start: {} })
    if (isFull) Object.assign(this, { writableWorkspaces: [], writableWorkspacesByCategories: [] })
  }

  userHasFewWorkspaces() {
    return this.writableWorkspaces.length <= fewWorkspaces
  }

  setCategory(category: WritableCategory, advances = true) {
    this.category = category
    if (advances) this.goToStep(1)
  }

  setCategoryById(id: number, advances = true) {
    const category = this.writableWorkspacesByCategories.find((each) => Number(each.id) === Number(id))
    if (category) this.setCategory(category, advances)
    return category
  }

  /** A copy: its form will hold the answers. */
  setWorkspace(workspace: Workspace, advances = true) {
    this.workspace = copyRecord(workspace)
    this.prepareForm()
    if (this.hasTracks(workspace) && !this.slot) this.offerSlots()
    if (advances) this.goToStep(1)
  }

  setWorkspaceById(categoryId?: number | null, workspaceId?: number | null, advances = true) {
    if (!workspaceId) return
    // Without a category, the workspace is looked for in all of them.
    const category = categoryId
      ? this.setCategoryById(categoryId)
      : this.writableWorkspacesByCategories.find((each) => this.findIn(each, workspaceId))
    if (!categoryId && category) this.setCategory(category)
    const data = category && this.findIn(category, workspaceId)
    if (data) this.setWorkspace(data.workspace, advances)
  }

  setCategoryAndWorkspace(workspace: Workspace, advances = true) {
    this.setCategoryById(workspace.category.id, false)
    this.setWorkspace(workspace, false)
    if (advances) this.goToTargetStep(this.enabledSteps.length - (this.hasTracks(workspace) ? 2 : 1))
  }

  /** Null for a post without one. */
  setSlot(slot: SlotForm | null, advances = true) {
    this.slot = slot
    this.form = { ...this.form, slot }
    if (advances) this.goToStep(1)
  }

  hasTracks(workspace?: Workspace | null) {
    return Boolean(workspace?.tracks?.length)
  }

  enableSteps(slugs: StepName[]) {
    this.enabledSteps = steps.filter(({ slug }) => slugs.includes(slug))
  }

  goToTargetStep(index: number) {
    this.showPrevious(index !== 0)
    this.currentStepIndex = index
  }

  goToStep(delta: number) {
    this.goToTargetStep(this.currentStepIndex + delta)
  }

  getCurrentStep() {
    return this.enabledSteps[this.currentStepIndex]
  }

  getCurrentStepTitle() {
    if (!this.getColleague()) return t(this.getCurrentStep().title)
    return t(this.isReview ? title : 'POST_EDIT')
  }

  getCurrentStepSubtitle() {
    const colleague = this.getColleague()
    return colleague ? getUserName(colleague) : t(this.getCurrentStep().subtitle)
  }

  /** The workspace's form with its presets, and over them the answers of a stored post. */
  async prepareForm() {
    const { form, workspace } = this
    if (!workspace) return
    this.formState = 'loading'
    const folders = this.loadFolders(workspace)
    const newest = quietly(Workspaces.getWorkspaceInfos(workspace.id))
    newest.catch(() => {}) // whoever needs it hears of it
    this.newest = workspace.workspace_form === undefined ? null : newest
    try {
      // The tree and posts may tell only a part of their workspace.
      if (workspace.workspace_form === undefined) {
        const { slots: _slots, folders: _folders, ...infos } = await newest
        Object.assign(workspace, { workspace_form: null, ...infos })
      } else presetForm(workspace.workspace_form)
      const { workspace_form } = workspace
      if (workspace_form && form.id) {
        fillForm(workspace_form, form)
        workspace_form.security_level = form.security_level
      }
      // Where a post needs a folder, nothing could be sent without them.
      const isReady = !workspace.post_must_be_in_folder || (await folders)
      if (workspace === this.workspace) this.formState = isReady ? 'ready' : 'failed'
    } catch {
      if (workspace === this.workspace) this.formState = 'failed'
    }
  }

  /** One step back, or to the start where that holds every workspace. */
  goBack() {
    if (this.form.id || !this.currentStepIndex) return
    this.resumes = false
    const { slug } = this.getCurrentStep()
    const isForSlot = this.enabledSteps[0].slug === 'workspace'
    if (this.userHasFewWorkspaces() && !isForSlot) {
      this.goToTargetStep(0)
      if (this.slot) this.form = withoutSlot(this.form)
      Object.assign(this, { slot: null, workspace: null, category: null })
    } else {
      this.goToStep(-1)
      // Empties the form: what was written is kept as a draft of the workspace.
      if (slug === 'form') this.form = { ...copyRecord(this.start), ...(isForSlot && { slot: this.slot }) }
      if (slug === 'form' && this.getCurrentStep().slug === 'slot') this.slot = null
      else if (this.workspace) this.workspace = null
      else this.category = null
    }
    if (!this.workspace && !isForSlot) this.enableSteps(['category', 'workspace', 'form'])
  }

  /** Clears what was chosen once the dialog has closed, unless it opens again. */
  close() {
    latest(wait(0), () => this.reset(true))
  }

  cancel() {
    Modal.close('composer')
  }

  private findIn({ workspaces }: WritableCategory, workspaceId: number) {
    return workspaces.find(({ workspace }) => Number(workspace.id) === Number(workspaceId))
  }

  /** Who has written the post, if somebody else publishes or corrects it. */
  private getColleague() {
    const { id, user } = this.form
    return id && user && !User.isMe(user.id) ? user : null
  }

  private showPrevious(isShown: boolean) {
    const modal = Modal.get('composer')
    if (modal) modal.showPrevButton = isShown
  }

  /** Where the track publishes. */
  private startWithSlot(slot: SlotForm) {
    this.slot = copyRecord(slot)
    this.enableSteps(['workspace', 'form'])
    this.form = { slot: this.slot }
    const ids = slot.track.workspaces?.map(({ id }) => Number(id)) ?? []
    const workspaces = this.writableWorkspaces
      .map(({ workspace_data }) => workspace_data)
      .filter(({ workspace }) => ids.includes(Number(workspace.id)))
    this.setCategory({ workspaces }, false)
    if (workspaces.length === 1) this.setWorkspace(workspaces[0].workspace)
  }

  /** A copy: what is changed and not saved stays off the page. */
  private startWithPost(post: Post, isReview: boolean) {
    this.form = copyRecord(post) as unknown as EditedPost
    this.isReview = isReview
    this.setCategory({ ...post.workspace.category, workspaces: [] }, false)
    if (this.form.slot) this.slot = this.form.slot
    this.workspace = copyRecord(post.workspace)
    this.enableSteps(['form']) // the place is settled: there is no way back to its choice
    this.prepareForm()
  }

  private startWithCategory(id: number) {
    const category = this.setCategoryById(id)
    if (category?.workspaces.length === 1) this.setWorkspace(category.workspaces[0].workspace)
  }

  /** Begins with the workspace and folder that the page shows. An older link may name a category where it was before. */
  private startHere() {
    const { category, workspace, folder } = Route.params
    this.setWorkspaceById(null, toId(workspace))
    if (this.workspace) this.currentFolder = toId(folder)
    else this.setCategoryById(toId(category) ?? 0)
  }

  /** Returns whether the server has told them. */
  private async loadFolders(workspace: Workspace) {
    const answer = await quietly(Workspaces.getWorkspaceFolders(workspace.id)).catch(() => null)
    if (answer) workspace.folders = answer.folders
    return Boolean(answer)
  }

  private offerSlots() {
    const workspace = this.workspace!
    this.enabledSteps = steps
    workspace.slots = []
    const user = User.getUserObject()?.id
    for (const { id } of workspace.tracks ?? []) {
      quietly(Slot.getAllByTrack({ track: id, status: 'waiting_for_post', user }))
        .then(({ slots }) => workspace.slots!.push(...slots))
        .catch(() => {}) // the others are offered all the same
    }
  }
}

export const Composer = reactive(new ComposerService() as object) as ComposerService
