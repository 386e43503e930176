import { computed, Directive, inject, signal, viewChild } from '@angular/core';
import { map, Observable } from 'rxjs';
import { CreateResult, OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { askBeforeLeaving } from '../../common/navigation/begun-forms';
import { HistoryService } from '../../common/navigation/history.service';
import { DataPage, Load } from '../../common/page/data-page';
import { ChoiceLists, ChoiceListService, ListSource, renamed } from '../../forms/choice-lists.service';
import { Definition, keepFiles, Model } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import { GuideService } from '../../forms/guide.service';
import { AccountFormComponent } from './account-form.component';

/**
 * A page around an account: it shows a form, sends it and tells how that ended.
 *
 * Whoever returns to the page finds the form as he left it. A change of language renews its choices; what was typed,
 * picked or attached stays.
 */
@Directive()
export abstract class AccountPage extends DataPage {
  protected readonly forms = inject(FormService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly choiceLists = inject(ChoiceListService);
  protected readonly history = inject(HistoryService);
  protected readonly guide = inject(GuideService);
  protected readonly drawnForm = viewChild(AccountFormComponent);

  /** The file with the form's definition. */
  protected abstract readonly form: unknown;
  /** Where the choices of the fields come from. */
  protected readonly lists: Record<string, ListSource> = {};
  /** Whether somebody loses something who leaves the page before he has sent it. */
  protected readonly holdsEntries: boolean = false;
  private isSaved = false;
  protected readonly isBegun = askBeforeLeaving(() =>
    this.holdsEntries && !this.isSaved ? this.drawnForm() : undefined,
  );

  readonly model = signal<Model>({});
  private readonly definition = computed(() => this.forms.getForm(this.form));
  readonly fields: Load<Definition> = this.loads(() => {
    const fields = this.definition();
    return this.choiceLists.load(this.lists, 'contact').pipe(
      map((lists) => {
        this.fillLists(fields, lists);
        return fields;
      }),
    );
  });

  protected load() {
    this.fields.ask();
  }

  /** What was read once has been filled in, and belongs to the person now. */
  protected override refresh() {
    super.refresh(false);
  }

  /** Sends the complete form. */
  protected abstract send(): unknown;

  submit() {
    return this.press(() => this.send());
  }

  /** Gives the fields their choices, and what is chosen already its new name. */
  protected fillLists(fields: Definition, lists: ChoiceLists) {
    this.choiceLists.offer(fields, this.lists, lists, 'contact');
    const model = { ...this.model() };
    for (const [key, list] of Object.entries(lists)) {
      const path = key.split('.');
      const name = path.pop()!;
      const holder = path.reduce<Model | undefined>((inner, step) => inner?.[step], model);
      if (holder?.[name]) holder[name] = renamed(holder[name], list);
    }
    this.model.set(model);
  }

  /** What a stored record names stays on offer, also where the list of its choices could not be read. */
  protected keepOffered(record: object) {
    for (const key of Object.keys(this.lists)) {
      const held = key.split('.').reduce((inner: Model | undefined, step) => inner?.[step], record);
      const props = this.forms.getField(key, this.definition())?.props;
      if (!props || !held?.['label']) continue;
      props.held = held;
      const options = (props.options ?? []) as OptionItem[];
      if (renamed(held, options) === held) props.options = [...options, held];
    }
  }

  /** What the person has changed of the record that his form was filled with; both in the form in which they are sent. */
  protected changesOf(shown: Model, entered: Model): Model {
    const written = (value: unknown) => JSON.stringify(value ?? '');
    return Object.fromEntries(Object.entries(entered).filter(([key, value]) => written(value) !== written(shown[key])));
  }

  /** Whether all files have arrived; the person hears of it otherwise, and is led there. */
  protected hasFiles(): boolean {
    const objection = this.guide.toWaitingFile(this.definition());
    if (objection) this.commonService.showMessageBar(this.translate.instant(objection));
    return !objection;
  }

  /** Sends the form with its files. Without an answer they may have arrived all the same. */
  protected async post<T>(request: Observable<T>): Promise<T | undefined> {
    const answer = await this.commonService.send(request);
    if (!answer) keepFiles(this.definition(), this.model());
    return answer;
  }

  /** Tells why what was sent is not taken over, by a key below "forms.notifications.submit". */
  protected refuse(reason = 'errorMessageDetails') {
    return this.dialogs.error(`forms.notifications.submit.${reason}`);
  }

  /** The same of an address that may have an account already, which the back office tells. */
  protected refuseAddress(answer: CreateResult | null | undefined, otherwise?: string) {
    return this.refuse(answer?.errorMessage === 'emailAlreadyExist' ? answer.errorMessage : otherwise);
  }

  /** Tells that it is done. Then the form is empty, and the next page opens. */
  protected async finish(title: string, message: string, next: string) {
    this.isSaved = true;
    await this.dialogs.message(title, message);
    this.resetForm();
    this.isSaved = false;
    this.history.returnTo(next);
  }

  navigateBack() {
    this.commonService.goBackPage();
  }

  resetForm() {
    this.drawnForm()?.reset();
    this.model.set({});
  }
}
