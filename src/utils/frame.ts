/** The time until the next frame is free for work whose result that frame draws. */
export const frameDrawn = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))
