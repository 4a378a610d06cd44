/*
 * Draws each dark module of a QR code as a unit square in an SVG path.
 */
import { create } from 'qrcode'

/** The address of a picture of a QR code. */
export function qrPicture(text: string) {
  const { size, data } = create(text).modules
  // With a size of 21, index 43 falls in column 1 of row 2.
  const dots = [...data].map((dark, index) => (dark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : ''))
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="320" viewBox="-2 -2 ${size + 4} ${size + 4}" shape-rendering="crispEdges"><path fill="#fff" d="M-2-2h${size + 4}v${size + 4}H-2z"/><path d="${dots.join('')}"/></svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}
