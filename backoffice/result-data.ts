import type { RecordBase } from '../src/app/api/core';
import type { LocalizedText } from './text';

/** A file as the whole answer. */
export interface FileResult {
  fileName: string;
  content: Buffer;
}

/** A record as the office keeps it. */
export type RecordData<T> = { [K in Exclude<keyof T, keyof RecordBase>]?: ResultData<T[K]> };

/**
 * What a controller may say for a record: any of its members, texts in both languages, and for choices and documents just
 * their values and identifiers (`answer.ts`).
 */
export type ResultData<T> = T extends RecordBase
  ? RecordData<T> | string | number
  : T extends { data: Blob }
    ? FileResult
    : T extends Date
      ? Date | string
      : T extends string
        ? T | LocalizedText
        : T extends (infer Item)[]
          ? ResultData<Item>[]
          : T extends object
            ? { [K in keyof T]: ResultData<T[K]> } | string[]
            : T;
