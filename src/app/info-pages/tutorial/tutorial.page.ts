import { Component, inject, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { LanguageService } from '../../common/language.service';

const request = 'forms.labels.howToFindAndSubmitAService';
const information = 'forms.labels.accessInformativePages';
const account = 'forms.labels.howToFindMyAccount';

const slides = [
  { img: '1_4.png', title: request, label: 'tutorials.alldepartmentservices' },
  { img: '2_4.png', title: request, label: 'tutorials.specificservice' },
  { img: '3_4.png', title: request, label: 'tutorials.SearchService' },
  { img: '4_4.png', title: request, label: 'tutorials.applyForAService' },
  { img: '1_3.png', title: information, label: 'tutorials.Menu' },
  { img: '2_3.png', title: information, label: 'tutorials.informativePages' },
  { img: '3_3.png', title: information, label: 'tutorials.applyInfoService' },
  { img: '1_2.png', title: account, label: 'tutorials.yourAccount' },
  { img: '2_2.png', title: account, label: 'tutorials.detailsAccount' },
];

/** Minimum distance of a swipe that changes the slide, in pixels. */
const MIN_SWIPE_DISTANCE = 40;

/** Tutorial for new users. It opens at the first start of the app and from the side menu. */
@Component({
  selector: 'app-tutorial',
  imports: [IonButton, IonContent, IonIcon, TranslatePipe],
  templateUrl: './tutorial.page.html',
  styleUrl: './tutorial.page.css',
})
export class TutorialPage {
  private readonly route = inject(ActivatedRoute);
  private readonly commonService = inject(CommonService);

  readonly language = toSignal(inject(LanguageService).languageSubject);
  readonly slides = slides;
  readonly slidesCount = slides.length;
  readonly currentIndex = signal(0);
  /** Whether the button "Done" replaces the button "Next". */
  readonly ShowDoneButton = linkedSignal({ source: this.language, computation: () => false });

  private touchStartX = 0;
  readonly dragDistance = signal(0);

  ionViewWillEnter() {
    this.showSlide(0);
  }

  showSlide(slideIndex: number) {
    const lastIndex = this.slidesCount - 1;
    this.currentIndex.set(Math.min(Math.max(slideIndex, 0), lastIndex));
    this.ShowDoneButton.set(this.currentIndex() === lastIndex);
  }

  onTouchStart(event: TouchEvent) {
    this.touchStartX = event.touches[0].clientX;
  }

  onTouchMove(event: TouchEvent) {
    this.dragDistance.set(event.touches[0].clientX - this.touchStartX);
  }

  onTouchEnd() {
    const isArabic = this.language() === 'ar';
    // In Arabic, the next slide is on the left, so a swipe to the right shows it.
    const forwardDistance = isArabic ? this.dragDistance() : -this.dragDistance();
    this.dragDistance.set(0);
    if (forwardDistance > MIN_SWIPE_DISTANCE) this.showSlide(this.currentIndex() + 1);
    if (forwardDistance < -MIN_SWIPE_DISTANCE) this.showSlide(this.currentIndex() - 1);
  }

  /**
   * Closes the tutorial and opens the home page. At the first start of the app, stores that the user has seen the
   * tutorial.
   */
  closeTutorial() {
    const isFirstStart = this.route.snapshot.queryParams['source'] !== 'home';
    if (isFirstStart) this.commonService.setLocalStorage('tutorial', '1');
    this.commonService.openNextPage('/home');
  }
}

export const TutorialPageModule: Routes = [{ path: '', component: TutorialPage }];
