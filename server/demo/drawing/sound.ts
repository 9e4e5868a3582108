// Makes the sound of the demo's podcast, rain on a greenhouse with birds: npx tsx server/demo/drawing/sound.ts
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Chance } from '../chance'

const rate = 16_000
const seconds = 30
const chance = new Chance(71)
const samples = new Float32Array(rate * seconds)
const turn = 2 * Math.PI

/** Adds a tone. `pitchAt` can change its pitch over time. */
function ring(start: number, length: number, loudness: number, pitchAt: (share: number) => number, fade: number) {
  let phase = 0
  const first = Math.floor(start * rate)
  const count = Math.min(Math.floor(length * rate), samples.length - first)
  for (let index = 0; index < count; index++) {
    const share = index / count
    phase += (turn * pitchAt(share)) / rate
    samples[first + index] += loudness * Math.sin(phase) * Math.exp(-fade * share) * Math.min(1, share * 20)
  }
}

// The sound of rain, which grows stronger and then weaker.
let low = 0
let high = 0
for (let index = 0; index < samples.length; index++) {
  const noise = 2 * chance.next() - 1
  low += 0.35 * (noise - low)
  high += 0.02 * (low - high)
  const swell = Math.sin((Math.PI * index) / samples.length) ** 0.7
  samples[index] = 0.16 * swell * (low - high)
}
// Drops on the glass.
for (let drop = 0; drop < 520; drop++) {
  const pitch = 1400 + 2600 * chance.next()
  ring(seconds * chance.next(), 0.05, 0.03 + 0.07 * chance.next(), (share) => pitch * (1 - 0.2 * share), 7)
}
// Two birds that answer each other.
for (let song = 0; song < 9; song++) {
  const start = 1.5 + song * 3 + chance.next()
  const pitch = song % 2 ? 2500 : 3300
  for (let note = 0; note < 3 + chance.below(3); note++) {
    const glide = chance.next() < 0.5 ? 500 : -450
    ring(start + note * 0.16, 0.13, 0.12, (share) => pitch + glide * Math.sin(Math.PI * share) + 90 * note, 1.5)
  }
}

/** Stores each sample in one byte, with more precision for quiet sounds. */
function compress(sample: number) {
  const value = Math.round(Math.max(-1, Math.min(1, sample)) * 32_635)
  const magnitude = Math.min(Math.abs(value), 32_635) + 132
  const exponent = Math.floor(Math.log2(magnitude)) - 7
  const mantissa = (magnitude >> (exponent + 3)) & 15
  return ~((value < 0 ? 128 : 0) | (exponent << 4) | mantissa) & 255
}

const head = Buffer.alloc(58)
head.write('RIFF', 0)
head.writeUInt32LE(50 + samples.length, 4)
head.write('WAVEfmt ', 8)
head.writeUInt32LE(18, 16)
head.writeUInt16LE(7, 20) // mu-law
head.writeUInt16LE(1, 22)
head.writeUInt32LE(rate, 24)
head.writeUInt32LE(rate, 28)
head.writeUInt16LE(1, 32)
head.writeUInt16LE(8, 34)
head.write('fact', 38)
head.writeUInt32LE(4, 42)
head.writeUInt32LE(samples.length, 46)
head.write('data', 50)
head.writeUInt32LE(samples.length, 54)
writeFileSync(
  join(import.meta.dirname, '..', 'files', 'averse.wav'),
  Buffer.concat([head, Uint8Array.from(samples, compress)]),
)
