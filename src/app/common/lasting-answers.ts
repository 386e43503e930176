import { HttpEvent, HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { defer, Observable, shareReplay, tap } from 'rxjs';
import { LASTING } from '../api/core';
import { dateText } from '../api/core/clock';
import { LanguageService } from './language.service';

/** The questions of this visit whose answers hardly change. Where the app stays open, a visit ends with the day. */
@Injectable({ providedIn: 'root' })
class LastingQuestions extends Map<string, Observable<HttpEvent<unknown>>> {
  private day?: string;

  keepToday() {
    const today = dateText(new Date());
    if (this.day !== today) this.clear();
    this.day = today;
  }
}

/**
 * Asks for a list that hardly changes once a visit in each language. Those who ask meanwhile wait for the same answer,
 * and the question is given up when nobody waits any more. After a failure the next one asks anew, and so he does after an
 * empty list, from which nobody can choose. Every client reads the answer into records of its own, so nobody can change
 * another's.
 */
export const lastingAnswers: HttpInterceptorFn = (request, next) => {
  if (!request.context.get(LASTING)) return next(request);
  const questions = inject(LastingQuestions);
  questions.keepToday();
  const key = [inject(LanguageService).getCurrentLang(), request.urlWithParams, request.body].join(' ');
  const forget = (event: HttpEvent<unknown>) => {
    if (event instanceof HttpResponse && !(Array.isArray(event.body) && event.body.length)) questions.delete(key);
  };
  if (!questions.has(key))
    questions.set(key, defer(() => next(request)).pipe(tap(forget), shareReplay({ bufferSize: 1, refCount: true })));
  return questions.get(key)!;
};
