import { apiPath, Http, type RequestOptions } from '@/core/http'
import { uploadImage } from '@/core/uploadImage'
import type { Post } from './records'

const write = { changes: ['posts', 'tiles'] } satisfies RequestOptions

/** What stands for a post in short lists: some words and a picture. */
class SummariesService {
  save({ id, resume }: Pick<Post, 'id' | 'resume'>) {
    return Http.post(apiPath`/posts/${id}/resume`, { resume }, { ...write, doubles: false })
  }

  uploadImage(file: File, { id }: Pick<Post, 'id'>) {
    return uploadImage(apiPath`/posts/${id}/image/resume`, file, write)
  }
}

export const Summaries = new SummariesService()
