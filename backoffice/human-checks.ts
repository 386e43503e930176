import { pbkdf2Sync, randomInt, randomUUID } from 'node:crypto';

const range = 100;
const rounds = 10000;
const minutes = 10;

/** Riddles that cost whoever answers them a moment of his processor, and the office next to nothing. */
export class HumanChecks {
  private readonly open = new Map<string, number>();

  pose() {
    const name = randomUUID();
    const answer = randomInt(range);
    const key = pbkdf2Sync(name, String(answer), rounds, 32, 'sha256').toString('base64');
    this.open.set(`${name} ${answer}`, Date.now() + minutes * 60000);
    return { name, range, rounds, key, lifetime: minutes * 60 };
  }

  /** An answer counts once. */
  passes(response: unknown) {
    const expires = this.open.get(String(response)) ?? 0;
    this.open.delete(String(response));
    return expires > Date.now();
  }
}
