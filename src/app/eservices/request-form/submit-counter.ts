import { Injectable } from '@angular/core';

/** Counts the requests that the user has submitted, so that the dashboard can detect new ones. */
@Injectable({ providedIn: 'root' })
export class SubmitCounter {
  count = 0;
}
