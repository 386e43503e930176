import { effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { catchError, map, Observable, of, startWith, switchMap } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { ChoiceListService, renamed, valueOf } from '../../forms/choice-lists.service';
import { FormService } from '../../forms/form.service';
import type { RequestPage } from './request-page';

export type FormOwner = Pick<RequestPage, 'fields' | 'model' | 'fill'>;

/**
 * Tells what a field holds: in every form that the page draws, in every new language, and when the user chooses something
 * else. Pages call it once, when they are made; so they do with the functions below.
 */
export function followChoice(page: FormOwner, key: string, then: (id: string, byUser: boolean) => void) {
  const formService = inject(FormService);
  const language = toSignal(inject(TranslateService).onLangChange);
  const tell = (choice: unknown, byUser: boolean) => then(String(valueOf(choice) ?? ''), byUser);
  effect(() => {
    language();
    const props = formService.getField(key, page.fields())?.props;
    untracked(() => tell(page.model()[key], false));
    if (props) props['onChange'] = ({ value }: { value: unknown }) => tell(value, true);
  });
}

/**
 * Offers in a field what the newest question answers, and calls what the field holds by its new name. When the question
 * fails, the field offers again what it did before.
 */
export function offerChoices(
  page: FormOwner,
  key: string,
  questions: Observable<Observable<OptionItem[] | null | undefined>>,
) {
  const choiceLists = inject(ChoiceListService);
  const formService = inject(FormService);
  const ask = (question: Observable<OptionItem[] | null | undefined>) => {
    const former = formService.getField(key, page.fields())?.props?.options as OptionItem[] | undefined;
    formService.setDropdownValue(page.fields(), key, []);
    // whoever opens the field before the answer has come waits for it
    choiceLists.offerOne(page.fields(), key, undefined, () => question);
    const unread = { question, choices: former ?? [], failed: true };
    return question.pipe(
      map((choices) => (choices === undefined ? unread : { question, choices: choices ?? [], failed: false })),
      catchError(() => of(unread)),
    );
  };
  questions.pipe(switchMap(ask), takeUntilDestroyed()).subscribe(({ question, choices, failed }) => {
    formService.setDropdownValue(page.fields(), key, choices);
    choiceLists.offerOne(page.fields(), key, failed ? undefined : choices, () => question);
    page.fill({ [key]: renamed(page.model()[key], choices) });
  });
}

/** The answer to the newest question, and nothing until it has come or when it fails. */
export const newest = <T>(questions: Observable<Observable<T>>): Observable<T | null> =>
  questions.pipe(
    switchMap((question) =>
      question.pipe(
        catchError(() => of(null)),
        startWith(null),
      ),
    ),
    takeUntilDestroyed(),
  );
