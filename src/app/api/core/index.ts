export * from './api-exception';
export * from './client';
export * from './record';
