import { connect, createServer, type AddressInfo, type Socket } from 'node:net'

const step = 10
const packet = 1400

/** A line to the server that carries so many bytes a second, for all its connections together. */
export async function openSlowLine(target: number, bytesPerSecond: number) {
  const waiting = new Map<Socket, Buffer>()
  let room = 0

  const passOn = setInterval(() => {
    room = Math.min(room, 0) + (bytesPerSecond * step) / 1000
    while (room > 0 && waiting.size) {
      const [[socket, data]] = waiting
      // The next connection has its turn, as on a real line.
      waiting.delete(socket)
      if (data.length > packet) waiting.set(socket, data.subarray(packet))
      socket.write(data.subarray(0, packet))
      room -= Math.min(data.length, packet)
    }
  }, step)

  const line = createServer((near) => {
    const far = connect(target, '127.0.0.1')
    near.pipe(far)
    far.on('data', (data) => waiting.set(near, Buffer.concat([waiting.get(near) ?? Buffer.alloc(0), data])))
    near.on('error', () => far.destroy()).on('close', () => waiting.delete(near))
    far.on('error', () => near.destroy())
  })
  await new Promise<void>((resolve) => line.listen(0, '127.0.0.1', resolve))

  function close() {
    clearInterval(passOn)
    line.close()
  }
  return { url: `http://localhost:${(line.address() as AddressInfo).port}`, close }
}
