import { Injectable } from '@angular/core';

/** Tells the lists of requests that there are new ones. */
@Injectable({ providedIn: 'root' })
export class SubmitCounter {
  count = 0;
}
