import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { FridayKhotbaClient, FridayKhotbaRecord } from '../../api/friday-khotba';
import { DocumentRecord } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { DetailsPage } from '../details-page';
import { getSermonHeading, getSermonText } from '../friday-sermon/sermon';
import { ShareComponent } from '../share.component';

interface DownloadOption {
  /** Document type of the English file. `ar` is the document type of the Arabic file. */
  en: string;
  ar: string;
  /** Prefix of the translation keys for the download button. */
  button: string;
}

const downloads: DownloadOption[] = [
  { en: 'englishkhotbapdf', ar: 'arabickhotbapdf', button: 'forms.buttons.donwloadPdf' },
  { en: 'englishkhotbaworld', ar: 'arabickhotbaword', button: 'forms.buttons.donwloadWorldFile' },
  { en: 'khotbaurdu', ar: 'khotbaurdu', button: 'forms.buttons.donwloadUrduFile' },
];

/** Page with the text and the files of a sermon. Users can change the size and colour of the text. */
@Component({
  selector: 'app-friday-sermon-details',
  imports: [InformativePageComponent, IonButton, IonIcon, HtmlTextDirective, ShareComponent, TranslatePipe],
  templateUrl: './friday-sermon-details.page.html',
  styleUrl: './friday-sermon-details.page.css',
})
export class FridaySermonDetailsPage extends DetailsPage<FridayKhotbaRecord> {
  private readonly client = inject(FridayKhotbaClient);
  protected readonly commonService = inject(CommonService);

  protected readonly downloads = downloads;
  protected readonly formatUaeDate = formatUaeDate;
  protected readonly emptyRecord = new FridayKhotbaRecord();

  readonly minFontSize = 9;
  readonly maxFontSize = 20;
  /** Font size in pixels and text colour that the user has selected for the sermon. */
  readonly textStyle = signal<{ size: number; color?: string }>({ size: 16 });
  readonly color = computed(() => this.textStyle().color ?? '#000000');

  protected readonly sermonText = computed(() => {
    const sermon = this.pageContent.value();
    return sermon && getSermonText(this.translate.currentLang(), sermon);
  });
  private readonly textElement = viewChild<ElementRef<HTMLElement>>('text');

  protected loadRecord(sermonId: string) {
    return this.client.getFridayKhotbaById(sermonId);
  }

  protected getHeading(sermon: FridayKhotbaRecord) {
    return getSermonHeading(this.translate.getCurrentLang(), sermon);
  }

  /** Returns the file of the selected type in the current language or, if it is missing, in the other language. */
  getFile({ documents }: FridayKhotbaRecord, { en, ar }: DownloadOption): DocumentRecord | undefined {
    const [english, arabic] = [documents?.[en]?.[0], documents?.[ar]?.[0]];
    return this.translate.getCurrentLang() === 'en' ? (english ?? arabic) : (arabic ?? english);
  }

  hasNoFiles({ documents }: FridayKhotbaRecord) {
    return !downloads.some(({ en, ar }) => documents?.[en] ?? documents?.[ar]);
  }

  changeFont(step: 1 | -1) {
    const size = this.textStyle().size + step;
    const isAllowed = size >= this.minFontSize && size <= this.maxFontSize;
    if (isAllowed) this.textStyle.update((style) => ({ ...style, size }));
  }

  getSelectedColor(color: string) {
    this.textStyle.update((style) => ({ ...style, color }));
  }

  copyText() {
    this.commonService.copyToClipBoard(this.textElement()?.nativeElement.innerText ?? '');
  }
}

export const FridaySermonDetailsPageModule: Routes = [{ path: '', component: FridaySermonDetailsPage }];
