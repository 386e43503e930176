import { effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { catchError, EMPTY, map, Observable, switchMap, takeUntil } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { ChoiceListService, isMade, renamed, valueOf } from '../../forms/choice-lists.service';
import { FormService } from '../../forms/form.service';
import type { FormPage } from './form-page';

export type FormOwner = Pick<FormPage, 'fields' | 'model' | 'fill' | 'isLocked' | 'loads' | 'needs'>;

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
    if (!props) return;
    untracked(() => tell(page.model()[key], false));
    props['onChange'] = ({ value }: { value: unknown }) => tell(value, true);
  });
}

/**
 * Offers in a field the choices that belong to what another one holds, and calls what the field holds by its new name.
 * Until they have been read there are none: those that belong to something else go at once.
 */
export function offerChoices(
  page: FormOwner,
  key: string,
  holders: Observable<string>,
  read: (holder: string) => Observable<OptionItem[] | null | undefined>,
) {
  const choiceLists = inject(ChoiceListService);
  const formService = inject(FormService);
  let former: string | undefined;
  const ask = (holder: string) => {
    const { props = {} } = formService.getField(key, page.fields()) ?? {};
    const options = (props.options ?? []) as OptionItem[];
    const choice = page.model()[key];
    const isNamed = options.length || [choice ?? []].flat().every(({ label }) => label);
    // nothing can be picked there: the list only names what the record does not
    if (page.isLocked() && isNamed) return EMPTY;
    props.options = holder === former ? options : [];
    if (!isMade(choice)) props.held = undefined;
    former = holder;
    const question = read(holder);
    // whoever opens the field before the answer has come, or after none has come, asks anew
    choiceLists.offerOne(page.fields(), key, undefined, () => question);
    return question.pipe(
      map((choices) => ({ question, choices })),
      takeUntil(choiceLists.leaving),
      catchError(() => EMPTY),
    );
  };
  holders.pipe(switchMap(ask), takeUntilDestroyed()).subscribe(({ question, choices }) => {
    if (choices === undefined) return;
    choiceLists.offerOne(page.fields(), key, choices ?? [], () => question);
    page.fill({ [key]: renamed(page.model()[key], choices ?? []) });
  });
}
