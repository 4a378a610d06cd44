import { Memory } from '../../platform/storage'
import type { Article } from '../../types/school'

/** Articles as a list has shown them, by id: the page of one stands at once, and what is done there shows in the list. */
export const seenArticles = new Memory<number, Article>()
