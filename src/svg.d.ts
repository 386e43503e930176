/** A picture that comes with the code: `import tick from './tick.svg' with { loader: 'dataurl' }`. */
declare module '*.svg' {
  const address: string;
  export default address;
}
