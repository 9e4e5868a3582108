import { randomBytes } from 'node:crypto'
import { createWriteStream, existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { readFile, unlink } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import type { MultipartFile } from '@fastify/multipart'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { zipSync } from 'fflate'
import { type Person, hasRole } from './people'
import { sendFile } from '../exports'
import { draw } from './drawing'
import { drawPages, drawPicture, drawable, markCopy } from './fileCopies'
import { forAll, headersOf, isKept, streamFile } from './fileStream'
import { refuse } from '../answers'
import { dateText, day } from '../dates'
import { checkedType } from '../fileTypes'
import { checkLine } from '../limits'
import type { Store } from '../store'
import type * as Wire from '../wire'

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
  /** Uploaded for itself. No record has taken it yet. */
  isLoose?: boolean
  /** The file's own level. If the record with the file has another one, the stricter counts. */
  security_level?: number
}

/** A file in a form: a new upload, or a stored file. */
export interface SentFile {
  id?: number | null
  hard_name?: string | null
  name?: string | null
  custom_name?: string | null
  thumbnail?: boolean | null
  full_width?: boolean | null
  read_only?: boolean | null
  poster?: string | null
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

  /** Removed within the last day: whoever still has their record in a form may store it anew, complete. */
  private get removed() {
    return this.store.collection<Attachment & { removed_at: string }>('removed_attachments')
  }
  canRestore(id: number) {
    return Boolean(this.removed.get(id))
  }
  /** Brings a removed file back under its own id, which texts contain. Only those who saw it know its `hard_name`. */
  private restore({ id, hard_name }: SentFile, person: Person) {
    const found = this.removed.get(id)
    if (!found || found.hard_name !== hard_name || this.isViewOnly(found)) return undefined
    const { removed_at: _, ...attachment } = found
    this.removed.remove(found.id)
    return this.attachments.insert({ ...attachment, personId: person.id })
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
    const isOwn = person?.id === attachment.personId && !person.isAssisted
    return isOwn || this.readRules.some((rule) => rule(attachment, person))
  }

  /** Whether a person can publish an upload: it is their own, or somebody has shared it without any conditions. */
  mayTake({ id, personId }: Upload, person: Person) {
    const isFree = (each: Attachment) =>
      each.hard_name === id && this.mayRead(each, person) && this.securityLevel(each) < 2
    return personId === person.id || this.attachments.all().some(isFree)
  }

  /**
   * Only posts show files as pictures of their pages, so those for viewing don't leave them. Another one gets them from
   * their owner, or from an administrator who duplicates the post.
   */
  private mayCopy(attachment: Attachment, person: Person, postId?: number) {
    if (this.isViewOnly(attachment))
      return Boolean(postId) && (attachment.personId === person.id || this.mayChange(attachment, person))
    return this.mayRead(attachment, person)
  }
  /** A copy keeps the security level of its original. */
  copy(attachment: Attachment, { id: personId }: Person, changes: Partial<Attachment>) {
    const security_level = this.securityLevel(attachment)
    return this.attachments.insert({ ...attachment, ...changes, id: undefined, personId, security_level })
  }

  /** What a record has taken changes with that: its uploader may no longer be allowed to. */
  mayChange({ isLoose, personId }: Attachment, person: Person) {
    return (
      (isLoose && personId === person.id && !person.isAssisted) || hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
    )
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
    const path = join(this.folder, id)
    writeFileSync(path, content)
    const checked = checkedType(type, path)
    return this.uploads.insert({ id, name, type: checked, size: content.length, personId, picture: false })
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
  take(sent: SentFile[] | null | undefined, person: Person, { postId, kept = [] }: Holder): number[] {
    return (sent ?? []).flatMap((file) => {
      const restored = this.restore(file, person)
      const stored = restored ?? this.attachments.get(file.id)
      const poster = this.uploads.get(file.poster)
      const name = file.custom_name || file.name || stored?.custom_name
      const changes = {
        postId,
        isLoose: undefined,
        thumbnail: Boolean(file.thumbnail),
        read_only: Boolean(file.read_only),
        full_width: file.full_width ?? undefined,
        ...(name && { name, custom_name: name }),
      }
      if (stored && (restored || kept.includes(stored.id))) return this.attachments.update(stored.id, changes)!.id
      if (stored) return this.mayCopy(stored, person, postId) ? this.copy(stored, person, changes).id : []
      const upload = this.uploads.get(file.hard_name)
      if (upload?.personId !== person.id) return []
      return this.attach(upload, { ...changes, ...(poster?.personId === person.id && { poster: poster.id }) }).id
    })
  }

  /** Returns a turned copy of a picture. A file that can't be turned stays as it is. */
  async turn<Sent extends SentFile>(sent: Sent, degrees: number, person: Person): Promise<Sent> {
    const upload = this.uploads.get(sent.hard_name)
    const quarters = Math.round(degrees / 90) % 4
    if (upload?.personId !== person.id || !quarters || !still.test(upload.type)) return sent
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
      const { personId, postId, isLoose, security_level, ...fields } = attachment
      return [fields]
    })
  }

  remove(attachment: Attachment) {
    const security_level = this.securityLevel(attachment)
    this.attachments.remove(attachment.id)
    this.removed.insert({ ...attachment, security_level, removed_at: this.now() })
    const yesterday = dateText(new Date(Date.parse(this.now()) - day))
    for (const old of this.removed.filter(({ removed_at }) => removed_at < yesterday)) {
      this.removed.remove(old.id)
      this.erase(old)
    }
  }

  /** Deletes a file from the disk, unless something else still shows it. */
  erase({ hard_name }: Pick<Attachment, 'hard_name'>) {
    const isShown = (other: Attachment) => other.hard_name === hard_name || other.poster === hard_name
    if (this.attachments.find(isShown) || this.removed.find(isShown)) return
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
  readUpload(sent: Pick<SentFile, 'hard_name'> | null | undefined, person: Person): Uint8Array {
    const upload = this.uploads.get(sent?.hard_name)
    return upload?.personId === person.id ? readFileSync(this.pathOf(upload)) : refuse(400)
  }

  pathOf({ id, bundled }: Upload) {
    return join(bundled ? demoFiles : this.folder, id)
  }

  /**
   * Sends a file as it may leave for this reader: the file itself, a smaller version of a picture, a copy with the
   * reader's name, or only pictures of the pages. Files leave in no other way, except in archives.
   */
  async sendAttachment(request: FastifyRequest, reply: FastifyReply, attachment: Attachment) {
    const { visitor, query, headers } = request
    if (!this.mayRead(attachment, visitor)) refuse(403)
    const upload = this.uploads.get(attachment.hard_name) ?? refuse(404)
    const isPicture = drawable.test(upload.type)
    const destination = headers['sec-fetch-dest']
    const isInPlace = isPicture
      ? destination === 'image'
      : /^(video|audio)\//.test(upload.type) && destination !== 'document'
    const wantsAll = (query as { isFull?: string }).isFull !== 'false'
    const sent = isPicture && !wantsAll ? await this.reduced(upload) : upload
    const source = { path: this.pathOf(sent), type: sent.type }
    const level = this.securityLevel(attachment)
    const reader = visitor?.full_name ?? ''
    if (level === 3 && !isInPlace) return drawPages(source, reader)
    if (level > 1 && isPicture && isInPlace) {
      reply.headers(headersOf('image/jpeg', 'image.jpg'))
      if (isKept(request, reply, sent.id, reader)) return reply.code(304).send()
      return reply.send(await drawPicture(source, reader))
    }
    if (level === 2 && !isInPlace) {
      const { name, content } = await this.markedCopy(attachment, upload, reader)
      return reply.headers(headersOf(isPicture ? 'image/jpeg' : upload.type, name)).send(content)
    }
    return streamFile(request, reply, { ...source, name: attachment.custom_name })
  }

  private async markedCopy({ custom_name }: Attachment, upload: Upload, reader: string) {
    const content = await markCopy({ path: this.pathOf(upload), type: upload.type }, reader)
    return { name: drawable.test(upload.type) ? custom_name.replace(/(\.\w+)?$/, '.jpg') : custom_name, content }
  }

  /** Sends an upload to its owner, and to others as an attachment that they can read. */
  sendUpload(request: FastifyRequest, reply: FastifyReply, hardName: string) {
    const upload = this.uploads.get(hardName) ?? refuse(404)
    if (upload.personId === request.user.id) return this.send(request, reply, upload)
    const [attachment] = this.attachments
      .filter((one) => one.hard_name === hardName && this.mayRead(one, request.user))
      .sort((one, other) => this.securityLevel(one) - this.securityLevel(other))
    return this.sendAttachment(request, reply, attachment ?? refuse(403))
  }

  sendPoster(request: FastifyRequest, reply: FastifyReply, { poster }: Attachment) {
    return this.send(request, reply, this.uploads.get(poster))
  }

  /** A smaller version of a picture, created only once. */
  private async reduced(upload: Upload): Promise<Upload> {
    if (!still.test(upload.type) || upload.bundled || this.undrawable.has(upload.id)) return upload
    const id = `small-${upload.id}.webp`
    const path = join(this.folder, id)
    const isThere = existsSync(path) || (await draw('writeReduced', this.pathOf(upload), path).catch(() => false))
    if (isThere) return { ...upload, id, type: 'image/webp', bundled: false }
    this.undrawable.add(upload.id)
    return upload
  }

  /**
   * Sends all files that the person can read and take along in one archive. Files with the same name are renamed.
   * `toOwner` tells whose they are, where that isn't the same for all.
   */
  async sendArchive(
    { user }: FastifyRequest,
    reply: FastifyReply,
    name: string,
    attachments: Attachment[],
    toOwner?: (attachment: Attachment) => string | undefined,
  ) {
    const taken = attachments.filter((one) => this.mayRead(one, user) && !this.isViewOnly(one))
    if (attachments.length && !taken.length) refuse(403)
    const entries: Record<string, Uint8Array> = Object.create(null)
    // Windows keeps one of "Plan.pdf" and "plan.pdf".
    const names = new Set<string>()
    for (const attachment of taken) {
      const upload = this.uploads.get(attachment.hard_name)
      if (!upload) continue
      const copy =
        this.securityLevel(attachment) === 2
          ? await this.markedCopy(attachment, upload, user.full_name)
          : { name: attachment.custom_name, content: await readFile(this.pathOf(upload)) }
      const plain = plainName([toOwner?.(attachment), copy.name].filter(Boolean).join(' - '))
      entries[names.has(plain.toLowerCase()) ? `${attachment.id}-${plain}` : plain] = copy.content
      names.add(plain.toLowerCase())
    }
    return sendFile(reply, `${name}.zip`, Buffer.from(zipSync(entries, { level: 0 })))
  }

  /** For pictures that everybody can open who knows their name, and files of the server itself. */
  sendPicture(request: FastifyRequest, reply: FastifyReply, hardName: string) {
    const upload = this.uploads.get(hardName)
    return this.send(request, reply, upload?.picture ? upload : undefined, upload?.name, forAll)
  }

  send(
    request: FastifyRequest,
    reply: FastifyReply,
    upload: Upload | undefined,
    name = upload?.name ?? '',
    caching?: string,
  ) {
    if (!upload) refuse(404)
    return streamFile(request, reply, { path: this.pathOf(upload), type: upload.type, name, caching })
  }

  private async write(part: MultipartFile, person: Person, { picture = false }): Promise<Upload> {
    if (picture && !part.mimetype.startsWith('image/')) refuse(400, { message: 'Wrong file type' })
    checkLine(part.filename)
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
    const type = checkedType(part.mimetype, path)
    if (picture && type !== part.mimetype) {
      await unlink(path)
      refuse(400, { message: 'Wrong file type' })
    }
    const size = part.file.bytesRead
    return this.uploads.insert({ id, name: part.filename, type, size, personId: person.id, picture })
  }
}

const demoFiles = join(import.meta.dirname, '..', 'demo', 'files')

/** Pictures that can be reduced and turned. */
const still = /^image\/(png|jpeg|webp)$/

/** A name without folders, and without characters that some systems don't allow. */
const plainName = (name: string) =>
  name
    .normalize('NFC')
    .replace(/[<>:"|?*\\/\x00-\x1f]/g, '_')
    .replace(/^\.+/, '') || 'fichier'
