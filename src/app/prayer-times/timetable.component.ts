import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CommonService } from '../common/common.service';
import { LoadedDirective } from '../common/page/loaded.directive';
import { FilterComponent } from '../forms/filter.component';
import { TimetableTab } from './timetable-tab';

/** A card for each day of a tab, and the same as a plain table, which only the printer sees. */
@Component({
  selector: 'app-timetable',
  imports: [FilterComponent, IonButton, LoadedDirective, TranslatePipe],
  templateUrl: './timetable.component.html',
  styleUrl: './timetable.component.css',
})
export class TimetableComponent<T> {
  protected readonly commonService = inject(CommonService);
  private readonly translate = inject(TranslateService);

  readonly tab = input.required<TimetableTab<T>>();

  /** Nothing before the first answer. */
  protected readonly days = computed(() => {
    const answer = this.tab().rows.answer();
    return answer === undefined ? undefined : (answer ?? []).map((row, index) => this.tab().cells(row, index + 1));
  });
  protected readonly columns = computed(() => this.tab().cells({}, 1));
  protected readonly direction = computed(() => (this.translate.currentLang() === 'ar' ? 'rtl' : 'ltr'));
}
