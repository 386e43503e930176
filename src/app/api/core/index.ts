export * from './api-exception';
export * from './client';
export * from './operation';
export * from './record';
