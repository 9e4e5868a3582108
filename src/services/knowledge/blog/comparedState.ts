import type { BlogArticle } from './records'

/** What the deletion of an article rests on: whether anybody can read it yet. */
export const toArticleState = ({ status }: Pick<BlogArticle, 'status'>) => status ?? 'draft'
