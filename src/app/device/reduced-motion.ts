/**
 * Whether the user prefers reduced motion. Only animations in scripts need this function, because the styles use the
 * media query.
 */
export const prefersReducedMotion = () => !!globalThis.matchMedia?.('(prefers-reduced-motion: reduce)').matches;
