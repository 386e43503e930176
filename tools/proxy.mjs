/** Lets `ng serve` pass on what the local back office answers, so that the app finds everything at its own address. */
const target = `http://localhost:${process.env.BACKOFFICE_PORT ?? 4300}`;

export default [
  '/API',
  '/Identity',
  '/HappinessMeter',
  '/identity-provider',
  '/portal',
  '/chat',
  '/stores',
  '/complaints',
  '/control',
].map((context) => ({ context: [context], target }));
