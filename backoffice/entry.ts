import type { RecordBase } from '../src/app/api/core';
import type { Text } from './text';

/** A file as the whole answer. */
export interface FileReply {
  fileName: string;
  content: Buffer;
}

/** A record as the office keeps it. */
export type Entry<T> = { [K in Exclude<keyof T, keyof RecordBase>]?: Answer<T[K]> };

/**
 * What a controller may say for a record: any of its members, texts in both languages, and for choices and documents just
 * their values and identifiers (`answer.ts`).
 */
export type Answer<T> = T extends RecordBase
  ? Entry<T> | string | number
  : T extends { data: Blob }
    ? FileReply
    : T extends Date
      ? Date | string
      : T extends string
        ? T | Text
        : T extends (infer Item)[]
          ? Answer<Item>[]
          : T extends object
            ? { [K in keyof T]: Answer<T[K]> } | string[]
            : T;
