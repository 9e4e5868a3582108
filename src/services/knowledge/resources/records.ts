import { flag, id, listIfSent, maybe, number, person, shape, text, type Shape } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { fileShape, type FileAttachment, type SecurityLevel } from '@/services/files/attachment/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { categoryShape, type Category } from '@/services/workspaces/categories/records'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'

/** The groups that can see a part of the space. */
interface Targeted {
  organizational_units?: Pick<OrganizationalUnit, 'id' | 'name'>[]
  /** Their names, joined for display. */
  organizational_units_names?: string | null
}

/** A folder of the resources space. Within other records, only some members are there. */
export interface ResourceCategory extends Targeted {
  id: number
  name: string
  /** Plain text. */
  description?: string | null
  /** Its name in the platform's icon set. */
  icon?: string | null
  media?: FileAttachment | null
  /** Its position among the folders of the same parent. */
  position?: number
  /** Each parent contains its own, up to the top. */
  parent?: ResourceCategory | null
  children?: ResourceCategory[]
  articles?: ResourceArticle[]
  /** The number of items in it. */
  children_number?: number
  contact?: UserRef | null
  owner?: UserRef | null
  shared_document_category_admins_users?: UserRef[]
  latest_resources?: SharedResource[]
  /** Also shown to people recommended by clients. */
  is_for_palvoren?: boolean
  current_user_is_category_admin?: boolean
  /** Only a summary: `getCategory` gives the rest. */
  simple_data?: boolean
}

export type ResourceOrder = 'position_asc' | 'position_desc' | 'alpha_asc' | 'alpha_desc'

/** A binder: a text with resources. */
export interface ResourceArticle extends Targeted {
  id: number
  title: string
  /** HTML. */
  content?: string | null
  category?: ResourceCategory
  contact?: UserRef | null
  owners?: UserRef[]
  is_owner?: boolean
  /** A picture or a video. */
  media?: FileAttachment | null
  /** Its position among the binders of the same folder. */
  position?: number
  resource_order?: ResourceOrder | null
  /** In the order in which they are shown. */
  resources?: SharedResource[]
  resources_count?: number
  /** Only a summary: `getArticle` gives the rest. */
  simple_data?: boolean
}

/** The place in which the composer opens. */
export interface ResourceAction {
  workspace?: Pick<Workspace, 'id'> & Partial<Workspace>
  category?: Pick<Category, 'id'> & Partial<Category>
}

const resourceActionShape = shape<ResourceAction>({
  category: shape({
    id,
    parent: categoryShape,
    position: number,
    order: number,
    categories_id: listIfSent(number),
    total_unread_category: number,
    workspaces: listIfSent(workspaceShape),
  }),
})

/** A file, a link, or an invitation to write a post. */
export interface SharedResource extends Targeted {
  id: number
  type?: 'attachment' | 'link' | 'action'
  label: string
  position?: number
  attachment?: FileAttachment | null
  link?: string | null
  action?: ResourceAction | null
  security_level?: SecurityLevel
  article_id?: number
  category_id?: number
  created_at?: string
  updated_at?: string | null
  /** How often it was opened; only editors get this. */
  count?: number
}

export const sharedResourceShape = shape<SharedResource>({
  id,
  label: text,
  position: number,
  attachment: fileShape,
  action: resourceActionShape,
  security_level: number,
  count: number,
  organizational_units: listIfSent(shape({ id, name: text })),
})

export const resourceArticleShape = shape<ResourceArticle>({
  id,
  title: text,
  category: shape({
    id,
    name: text,
    media: fileShape,
    position: number,
    children_number: number,
    contact: maybe(person),
    owner: maybe(person),
    shared_document_category_admins_users: listIfSent(person),
    latest_resources: listIfSent(sharedResourceShape),
    simple_data: flag,
    organizational_units: listIfSent(shape({ id, name: text })),
  }),
  contact: maybe(person),
  owners: listIfSent(person),
  media: fileShape,
  position: number,
  resources: listIfSent(sharedResourceShape),
  resources_count: number,
  simple_data: flag,
  organizational_units: listIfSent(shape({ id, name: text })),
})

/** Folders within folders. */
const children: Shape<ResourceCategory[]> = { read: (sent) => listIfSent(resourceCategoryShape).read(sent) }

export const resourceCategoryShape: Shape<ResourceCategory> = shape<ResourceCategory>({
  id,
  name: text,
  media: fileShape,
  position: number,
  children,
  articles: listIfSent(resourceArticleShape),
  children_number: number,
  contact: maybe(person),
  owner: maybe(person),
  shared_document_category_admins_users: listIfSent(person),
  latest_resources: listIfSent(sharedResourceShape),
  simple_data: flag,
  organizational_units: listIfSent(shape({ id, name: text })),
})
