/** What reviews of goods and of workmen have in common. */
import type { ServiceReviewForm } from '../../../types/serviceOrders'

export type Review = Pick<ServiceReviewForm, 'score' | 'tag' | 'content' | 'pic' | 'anonymous'>

const levels = [
  { from: 5, name: '非常满意', picture: '39' },
  { from: 3, name: '满意', picture: '23-1' },
  { from: -Infinity, name: '一般', picture: '22-1' },
]
/** How much somebody liked it, in a word and a face. */
export function satisfaction(score: number) {
  const { name, picture } = levels.find(({ from }) => Math.ceil(score) >= from)!
  return { name, face: `/static/drawable-xxhdpi/service/${picture}.png` }
}
