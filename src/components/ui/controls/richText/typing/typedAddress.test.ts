/*
 * Checks which typed words become a link's address, and in which form, and which are refused.
 */
import { expect, it } from 'vitest'
import { readAddress } from './typedAddress'

// Undefined means refused. A number loses its blanks and dots, and behind +33 also the (0).
it.each([
  ['orival.test/plan', 'https://orival.test/plan'],
  ['rh@orival.test', 'mailto:rh@orival.test'],
  ['/posts/12', '/posts/12'],
  ['[[accept]]', '[[accept]]'],
  ['01 02 03 04 05', 'tel:0102030405'],
  ['+33 (0)1.02.03.04.05', 'tel:+33102030405'],
  ['022.123.45.67', 'tel:0221234567'],
  ['192.168.1.10', 'https://192.168.1.10'],
  ['S:\\Commun\\plan.xlsx', undefined],
  ['\\\\serveur\\commun\\plan.xlsx', undefined],
  ['file:///C:/plan.xlsx', undefined],
  ['htps://orival.test', undefined],
  ['https//orival.test', undefined],
  ['www,orival.test', undefined],
  ['https://', undefined],
])('reads the address "%s" as %s', (typed, address) => expect(readAddress(typed)).toBe(address))
