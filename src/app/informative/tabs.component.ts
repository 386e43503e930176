import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChildren, Directive, inject, input, signal, TemplateRef } from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { IonLabel, IonSegment, IonSegmentButton, IonSegmentContent, IonSegmentView } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, distinctUntilChanged, skip, startWith } from 'rxjs';
import { ActiveSlideDirective } from '../common/page/active-slide.directive';

/**
 * Content of one tab. The value of `appTab` is the translation key of its label: `<ng-template
 * appTab="forms.labels.islamicCenters">`.
 */
@Directive({ selector: 'ng-template[appTab]' })
export class TabDirective {
  readonly template = inject(TemplateRef);
  readonly appTab = input.required<string>();
}

/** Tabs that users can tap or swipe. Content outside the `appTab` templates is placed beside the labels of the tabs. */
@Component({
  selector: 'app-tabs',
  imports: [
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonSegmentContent,
    IonSegmentView,
    ActiveSlideDirective,
    NgTemplateOutlet,
    TranslatePipe,
  ],
  template: `
    <div>
      <ion-segment scrollable [value]="activeIndex()" (ionChange)="activeIndex.set(+$event.detail.value!)">
        @for (tab of tabs(); track tab) {
          <ion-segment-button [value]="$index" [contentId]="slides.id + $index">
            <ion-label>{{ tab.appTab() | translate }}</ion-label>
          </ion-segment-button>
        }
      </ion-segment>
      <ng-content />
    </div>
    <ion-segment-view #slides="appKeptSlide" appKeptSlide>
      @for (tab of tabs(); track tab) {
        <ion-segment-content [id]="slides.id + $index" [inert]="activeIndex() !== $index">
          <ng-container [ngTemplateOutlet]="tab.template" />
        </ion-segment-content>
      }
    </ion-segment-view>
  `,
  styles: `
    :host {
      display: block;
    }
    /* Extends the tab bar over the full width of the screen. */
    div {
      display: flex;
      margin: calc(-1 * var(--velmo-space-4)) calc(50% - 50vw) var(--velmo-space-4);
      padding-inline: var(--velmo-bars-beside);
      border-block-end: 1px solid var(--velmo-line);
      background: var(--velmo-surface);
    }
    ion-segment {
      flex: 1;
      min-width: 0;
      border: 0;
    }
  `,
})
export class TabsComponent {
  protected readonly tabs = contentChildren(TabDirective);
  protected readonly activeIndex = signal(0);

  /** Emits the index of the tab that the user has opened. During a swipe, waits until the swipe has ended. */
  readonly opened = outputFromObservable(
    toObservable(this.activeIndex).pipe(debounceTime(300), startWith(0), distinctUntilChanged(), skip(1)),
  );
}
