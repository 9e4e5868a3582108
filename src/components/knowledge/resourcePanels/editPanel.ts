import { toJson } from '@/core/http'
import { Panel } from '@/core/modal/panel'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'

export interface SavedOptions {
  savedCallback?: () => void
  lightVersion?: boolean
}

/**
 * A dialog that changes one record of the resources space. What is written in it outlives a reload and a refusal, but not
 * a dialog that somebody closes. It never resolves: whoever opens it hears of the saving by `savedCallback`.
 */
export class EditPanel<Model extends { id?: number }> extends Panel<never> {
  model: Model | null = null
  /** The advanced options are hidden. */
  lightVersion = false
  private savedCallback = () => {}
  private original = ''
  private drafts: Drafts<{ model: Model }> | null = null
  private draftId: number | string = ''

  constructor(
    modalName: string,
    private readonly draftName: string,
    private readonly store: (model: Model) => Promise<unknown>,
  ) {
    super(modalName)
  }

  protected begin(model: Model, place: unknown, { savedCallback = () => {}, lightVersion = false }: SavedOptions = {}) {
    Object.assign(this, { savedCallback, lightVersion, original: toJson(model) })
    this.draftId = model.id ?? `new in ${place ?? 'nothing'}`
    this.drafts = new Drafts(this.draftName)
    this.model = this.drafts.get(this.draftId)?.model ?? model
    return this.ask()
  }

  toggleOptions() {
    this.lightVersion = !this.lightVersion
  }

  isChanged() {
    return Boolean(this.model) && toJson(this.model) !== this.original
  }

  keepDraft() {
    if (this.isChanged()) this.drafts?.set(this.draftId, { model: this.model! })
    else this.forgetDraft()
  }
  forgetDraft() {
    this.drafts?.remove(this.draftId)
  }

  async save() {
    const { model } = this
    if (!model) return
    await act(model, 'save', {
      send: () => this.store(model),
      settle: () => {
        // Somebody may have opened another record meanwhile.
        if (this.model !== model) return
        this.forgetDraft()
        this.model = null
        this.savedCallback()
        this.cancel()
      },
    })
  }
}
