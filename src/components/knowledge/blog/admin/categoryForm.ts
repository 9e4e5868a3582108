import { reactive } from 'vue'
import { areChangesGivenUp } from '@/core/alert/questions'
import { Modal } from '@/core/modal/modal'
import { reloadState } from '@/core/router/router'
import { toJson } from '@/core/http'
import { act } from '@/services/actions'
import { copyRecord } from '@/services/copy'
import { Drafts } from '@/services/drafts/drafts'
import { addUnits } from '@/services/knowledge/blog/articleModel'
import { BlogAdministration, type CategoryModel } from '@/services/knowledge/blog/administration'
import type { BlogCategory } from '@/services/knowledge/blog/records'

export const palette = [
  ...['#30CCD6', '#FE6D03', '#FCBD1B', '#6C6C6F', '#FF25CF', '#4930FF'],
  ...['#30D38F', '#E084F1', '#28A0E3', '#F1E704', '#F6513B'],
]
export const modalName = 'blog_admin_category'

const toModel = (category?: BlogCategory): CategoryModel =>
  category
    ? {
        ...{ color: '', position: 0, organizationalUnits: [] },
        ...copyRecord(category),
        parent: category.parent ? String(category.parent.id) : null,
      }
    : { name: {}, parent: null, color: palette[0], position: 0, organizationalUnits: [] }

/** A category while it is written: a copy, which outlives a reload but not a closed dialog. */
class CategoryFormService {
  model: CategoryModel = toModel()
  private original = ''
  private drafts: Drafts<{ model: CategoryModel }> | null = null

  open(category?: BlogCategory) {
    const model = toModel(category)
    this.original = toJson(model)!
    this.drafts = new Drafts('blog-category.drafts')
    this.model = this.drafts.get(model.id ?? 'new')?.model ?? model
    Modal.open(modalName)
  }

  isChanged() {
    return toJson(this.model) !== this.original
  }

  keep() {
    const id = this.model.id ?? 'new'
    if (this.isChanged()) this.drafts?.set(id, { model: this.model })
    else this.drafts?.remove(id)
  }

  /** Once it is saved or given up. */
  forget() {
    this.drafts?.remove(this.model.id ?? 'new')
    this.drafts = null
  }

  /** Somebody closes it without having saved. */
  async mayClose() {
    const isGivenUp = !this.isChanged() || (await areChangesGivenUp())
    if (isGivenUp) this.forget()
    return isGivenUp
  }

  /** The groups of the parent come along. */
  chooseParent(categories: BlogCategory[], id?: string | null) {
    const parent = categories.find((category) => String(category.id) === id)
    this.model.organizationalUnits = addUnits(this.model.organizationalUnits, parent)
  }

  save() {
    const { model } = this
    return act(model, 'save', {
      send: () => BlogAdministration.saveCategory(model),
      settle: () => {
        this.forget()
        Modal.close(modalName)
        reloadState()
      },
    })
  }
}

export const CategoryForm = reactive(new CategoryFormService()) as CategoryFormService
