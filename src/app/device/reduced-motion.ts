/** Whether the person has asked the system for less motion. Styles heed it by themselves; whatever a script moves asks here. */
export const prefersReducedMotion = () => !!globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches;
