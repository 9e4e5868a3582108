import { randomBytes } from 'node:crypto'
import {
  createReadStream,
  createWriteStream,
  existsSync,
  mkdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { readFile, unlink } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { MultipartFile } from '@fastify/multipart'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { zipSync } from 'fflate'
import { type Person, hasRole } from './people'
import { bindPages, sendFile } from '../exports'
import { draw } from './drawing'
import { refuse } from '../answers'
import type { Store } from '../store'
import type * as Wire from '../wire'

export const largestUpload = 500 * 1024 * 1024

/** A file on the disk; `id` is its `hard_name`. */
export interface Upload {
  id: string
  name: string
  type: string
  size: number
  personId: number
  /** Profile pictures, covers and the like: everybody who knows the name can open them. */
  picture: boolean
  /** A file of the demo, which stays in its own folder. */
  bundled?: boolean
}

export interface Attachment {
  id: number
  name: string
  custom_name: string
  type: string
  hard_name: string
  poster?: string
  created_at: string
  read_only: boolean
  thumbnail: boolean
  full_width?: boolean
  personId: number
  /** The post that contains the file, also in an answer or a comment. */
  postId?: number
  /** The file's own level. If the record with the file has another one, the stricter counts. */
  security_level?: number
}

/** A file in a form: a new upload, or a stored file. */
export interface SentFile {
  id?: number
  hard_name?: string
  name?: string
  custom_name?: string
  thumbnail?: boolean
  full_width?: boolean
  read_only?: boolean
  poster?: string
}

interface Holder {
  /** The post to which the record belongs. */
  postId?: number
  kept?: number[]
}

/** Whether a person, or a visitor (null), may open a file because they can see its record. */
type ReadRule = (attachment: Attachment, person: Person | null) => boolean

export class Files {
  private readonly readRules: ReadRule[] = []
  /** Pictures that are already small, or damaged: the original is sent. */
  private readonly undrawable = new Set<string>()
  private readonly securityLevels: ((attachment: Attachment) => number | undefined)[] = []

  constructor(
    private readonly store: Store,
    private readonly folder: string,
    private readonly now: () => string,
  ) {
    mkdirSync(folder, { recursive: true })
  }

  get uploads() {
    return this.store.collection<Upload>('uploads')
  }

  get attachments() {
    return this.store.collection<Attachment>('attachments')
  }

  /** Adds a rule for opening files. Each module with files has one, and it is enough if one of them agrees. */
  allow(rule: ReadRule) {
    this.readRules.push(rule)
  }

  /**
   * Adds a rule for the security level of files: with 2, each copy contains the reader's name; with 3, only pictures of
   * the pages are shown.
   */
  protect(rule: (attachment: Attachment) => number | undefined) {
    this.securityLevels.push(rule)
  }

  private securityLevel(attachment: Attachment) {
    return Math.max(0, attachment.security_level ?? 0, ...this.securityLevels.map((rule) => rule(attachment) ?? 0))
  }
  isViewOnly(attachment: Attachment) {
    return this.securityLevel(attachment) === 3
  }

  mayRead(attachment: Attachment, person: Person | null) {
    return (person && attachment.personId === person.id) || this.readRules.some((rule) => rule(attachment, person))
  }

  /** Whether a person can attach a file: it is their own upload, or they can copy it from a record. */
  mayTake({ id, personId }: Upload, person: Person) {
    const mayCopy = (each: Attachment) => each.hard_name === id && this.mayRead(each, person) && !this.isViewOnly(each)
    return personId === person.id || this.attachments.all().some(mayCopy)
  }

  mayChange(attachment: Attachment, person: Person) {
    return attachment.personId === person.id || hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
  }

  /** Reads a multipart body: its texts, and its files, which are written to the disk. */
  async receive(request: FastifyRequest, options: { field?: string; picture?: boolean } = {}) {
    if (!request.isMultipart()) refuse(400)
    const fields: Record<string, string> = {}
    let file: Upload | undefined
    for await (const part of request.parts()) {
      if (part.type === 'field') fields[part.fieldname] = String(part.value)
      else if (!file && part.fieldname === (options.field ?? 'file'))
        file = await this.write(part, request.user, options)
      else part.file.resume()
    }
    return { fields, file: file ?? refuse(400) }
  }

  /** Stores a file that the server has created, or taken from an archive, as an upload of this person. */
  keepContent(content: Uint8Array, { name, type }: Pick<Upload, 'name' | 'type'>, { id: personId }: Person): Upload {
    const id = `${randomBytes(16).toString('hex')}${extname(name).toLowerCase()}`
    writeFileSync(join(this.folder, id), content)
    return this.uploads.insert({ id, name, type, size: content.length, personId, picture: false })
  }

  /** Turns an upload into an attachment. */
  attach(upload: Upload, changes: Partial<Attachment> = {}): Attachment {
    return this.attachments.insert({
      name: upload.name,
      custom_name: upload.name,
      type: upload.type,
      hard_name: upload.id,
      created_at: this.now(),
      read_only: false,
      thumbnail: false,
      personId: upload.personId,
      ...changes,
    })
  }

  /**
   * Returns the ids of the files in a form. Files in `kept` belong to the record already. New ones must be the person's
   * own uploads. Files of other records are copied if the person may do that.
   */
  take(sent: SentFile[] | undefined, person: Person, { postId, kept = [] }: Holder): number[] {
    return (sent ?? []).flatMap((file) => {
      const stored = this.attachments.get(file.id)
      const { thumbnail = false, full_width, read_only = false, poster } = file
      const name = file.custom_name || file.name || stored?.custom_name
      const changes = { postId, thumbnail, full_width, read_only, ...(name && { name, custom_name: name }) }
      if (stored && kept.includes(stored.id)) return this.attachments.update(stored.id, changes)!.id
      if (stored) {
        const mayCopy = stored.personId === person.id || (this.mayRead(stored, person) && !this.isViewOnly(stored))
        if (!mayCopy) return []
        return this.attachments.insert({ ...stored, ...changes, id: undefined, personId: person.id }).id
      }
      const upload = this.uploads.get(file.hard_name)
      if (upload?.personId !== person.id) return []
      return this.attach(upload, { ...changes, ...(this.uploads.get(poster)?.personId === person.id && { poster }) }).id
    })
  }

  /** Returns a turned copy of a picture. A file that can't be turned stays as it is. */
  async turn<Sent extends SentFile>(sent: Sent, degrees: number, person: Person): Promise<Sent> {
    const upload = this.uploads.get(sent.hard_name)
    const quarters = Math.round(degrees / 90) % 4
    if (upload?.personId !== person.id || !quarters || !/^image\/(png|jpeg|webp)$/.test(upload.type)) return sent
    const id = `${randomBytes(16).toString('hex')}.webp`
    try {
      await draw('writeTurned', this.pathOf(upload), join(this.folder, id), quarters)
    } catch {
      return sent
    }
    const { size } = statSync(join(this.folder, id))
    this.uploads.insert({ ...upload, id, size, type: 'image/webp', bundled: false })
    return { ...sent, hard_name: id }
  }

  /** Deletes the attachments of a post that could not be created. The uploads stay for another try. */
  release(postId: number) {
    this.attachments.removeWhere((attachment) => attachment.postId === postId)
  }

  /** Files as in posts and comments. */
  records(ids: number[] = []): Wire.FileAttachment[] {
    return ids.flatMap((id) => {
      const attachment = this.attachments.get(id)
      if (!attachment) return []
      const { personId, postId, security_level, ...fields } = attachment
      return [fields]
    })
  }

  remove(attachment: Attachment) {
    this.attachments.remove(attachment.id)
    const { hard_name } = attachment
    if (this.attachments.find((other) => other.hard_name === hard_name || other.poster === hard_name)) return
    const upload = this.uploads.get(hard_name)
    this.uploads.remove(hard_name)
    if (upload && !upload.bundled) rmSync(this.pathOf(upload), { force: true })
    rmSync(join(this.folder, `small-${hard_name}.webp`), { force: true })
  }

  removeAll(ids: number[]) {
    for (const id of ids) {
      const attachment = this.attachments.get(id)
      if (attachment) this.remove(attachment)
    }
  }

  /** The content of a file that the person has just uploaded, for imports. */
  readUpload(sent: Pick<SentFile, 'hard_name'> | undefined, person: Person): Uint8Array {
    const upload = this.uploads.get(sent?.hard_name)
    return upload?.personId === person.id ? readFileSync(this.pathOf(upload)) : refuse(400)
  }

  pathOf({ id, bundled }: Upload) {
    return join(bundled ? demoFiles : this.folder, id)
  }

  /** Sends the file, a smaller version of a picture, or pictures of the pages if the file may only be viewed. */
  async sendAttachment(request: FastifyRequest, reply: FastifyReply, attachment: Attachment | undefined) {
    if (!attachment || !this.mayRead(attachment, request.visitor)) refuse(404)
    const upload = this.uploads.get(attachment.hard_name) ?? refuse(404)
    const isPicture = /^image\/(png|jpeg|webp)$/.test(upload.type)
    const isShownInPlace = isPicture
      ? request.headers['sec-fetch-dest'] === 'image'
      : /^(video|audio)\//.test(upload.type)
    if (this.isViewOnly(attachment) && !isShownInPlace) {
      return this.drawn(upload, request.visitor)
    }
    if (this.securityLevel(attachment) === 2 && upload.type === 'application/pdf') {
      return sendFile(reply, attachment.custom_name, await bindPages(await this.drawn(upload, request.visitor)))
    }
    const wantsAll = (request.query as { isFull?: string }).isFull !== 'false'
    const sent = isPicture && !wantsAll ? await this.reduced(upload) : upload
    return this.send(request, reply, sent, attachment.custom_name)
  }

  private drawn(upload: Upload, reader: Person | null) {
    const pages = draw('drawPages', this.pathOf(upload), upload.type, reader?.full_name ?? '')
    return pages.catch(() => refuse(422, { message: 'The document cannot be read' }))
  }

  /** A smaller version of a picture, created only once. */
  private async reduced(upload: Upload): Promise<Upload> {
    if (upload.bundled || this.undrawable.has(upload.id)) return upload
    const id = `small-${upload.id}.webp`
    const path = join(this.folder, id)
    const isThere = existsSync(path) || (await draw('writeReduced', this.pathOf(upload), path).catch(() => false))
    if (isThere) return { ...upload, id, type: 'image/webp', bundled: false }
    this.undrawable.add(upload.id)
    return upload
  }

  /** Sends all files in one archive. Files with the same name are renamed. */
  async sendArchive(reply: FastifyReply, name: string, attachments: Attachment[]) {
    const entries: Record<string, Uint8Array> = {}
    for (const { id, hard_name, custom_name } of attachments) {
      const upload = this.uploads.get(hard_name)
      if (upload)
        entries[custom_name in entries ? `${id}-${custom_name}` : custom_name] = await readFile(this.pathOf(upload))
    }
    return sendFile(reply, `${name}.zip`, Buffer.from(zipSync(entries, { level: 0 })))
  }

  sendPicture(request: FastifyRequest, reply: FastifyReply, hardName: string) {
    const upload = this.uploads.get(hardName)
    return this.send(request, reply, upload?.picture ? upload : undefined)
  }

  send(request: FastifyRequest, reply: FastifyReply, upload: Upload | undefined, name = upload?.name ?? '') {
    if (!upload) refuse(404)
    const path = this.pathOf(upload)
    const size = statSync(path, { throwIfNoEntry: false })?.size ?? refuse(404)
    const shown = shownInline.test(upload.type)
    reply.headers({
      'content-type': /^[\w.+-]+\/[\w.+-]+$/.test(upload.type) ? upload.type : 'application/octet-stream',
      'content-disposition': `${shown ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(name)}`,
      'cache-control': 'private, max-age=3600',
      'accept-ranges': 'bytes',
    })
    // Uploaded files must never run scripts that use the reader's session.
    if (!shown) reply.header('content-security-policy', "sandbox; default-src 'none'; style-src 'unsafe-inline'")

    const range = readRange(request.headers.range, size)
    if (range === 'outside') return reply.code(416).header('content-range', `bytes */${size}`).send()
    if (!range) return reply.header('content-length', size).send(createReadStream(path))
    reply.code(206).headers({
      'content-range': `bytes ${range.start}-${range.end}/${size}`,
      'content-length': range.end - range.start + 1,
    })
    return reply.send(createReadStream(path, range))
  }

  private async write(part: MultipartFile, person: Person, { picture = false }): Promise<Upload> {
    if (picture && !part.mimetype.startsWith('image/')) refuse(400, { message: 'Wrong file type' })
    const extension =
      extname(part.filename)
        .match(/^\.[a-z0-9]{1,8}$/i)?.[0]
        .toLowerCase() ?? ''
    const id = randomBytes(16).toString('hex') + extension
    const path = join(this.folder, id)
    await pipeline(part.file, createWriteStream(path))
    if (part.file.truncated) {
      await unlink(path)
      refuse(413, { message: 'File too large' })
    }
    const size = part.file.bytesRead
    return this.uploads.insert({ id, name: part.filename, type: part.mimetype, size, personId: person.id, picture })
  }
}

const demoFiles = join(import.meta.dirname, '..', 'demo', 'files')

/** Types that a browser can show without running anything. All others are downloaded. */
const shownInline =
  /^(image\/(png|jpe?g|gif|webp|avif|bmp)|video\/[\w.+-]+|audio\/[\w.+-]+|application\/pdf|text\/plain)$/

function readRange(header: string | undefined, size: number) {
  const [, first, last] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!first && !last) return null
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start <= end ? { start, end } : 'outside'
}
