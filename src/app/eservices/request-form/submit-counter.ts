import { Injectable } from '@angular/core';

/** Counts the submitted requests, so that the dashboard can detect new ones. */
@Injectable({ providedIn: 'root' })
export class SubmitCounter {
  count = 0;
}
