/*
 * Turns the parameters of the address into searches for posts, documents and people, with an empty
 * text where no words are given.
 */
import type { Transition } from '@uirouter/core'
import { findPosts } from '@/components/search/parts/findPosts'
import type { Params } from '@/core/router/router'
import { Search } from '@/services/search/search'
import { toFilters } from './criteria'

/**
 * toFilters passes on only the names it lists, so the tag is added separately.
 */
export const findByCriteria = (params: Params, transition: Transition) =>
  findPosts(
    transition,
    params,
    ({ q, page, tag, ...criteria }) => Search.getPosts(q ?? '', page, { ...toFilters(criteria), tag }),
    () => null,
  )

/**
 * The address calls it documentType, the search type.
 */
export const getDocuments = ({ q, page, documentType, ...criteria }: Params) =>
  Search.getDocuments(q ?? '', page, { ...toFilters(criteria), type: documentType })

export const getUsers = ({ q, page }: Params) => Search.getUsers(q ?? '', page)
