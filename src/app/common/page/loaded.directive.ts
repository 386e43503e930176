import {
  Component,
  computed,
  Directive,
  effect,
  inject,
  input,
  output,
  Signal,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { DataLoader } from './data-page';
import { SkeletonLoaderComponent } from './skeleton-loader.component';

/** The part of a `DataLoader` that the directive `appLoaded` uses. */
export interface LoadState<T> extends Pick<DataLoader<unknown>, 'state' | 'reload'> {
  value(): T | undefined;
}

/** Message that nothing was found, or that the data could not be loaded, with a button that loads it again. */
@Component({
  selector: 'app-load-failure',
  imports: [IonButton, TranslatePipe],
  template: `
    @if (isEmpty()) {
      <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
    } @else {
      <div class="velmo-card velmo-empty">
        <p role="alert">{{ 'generic-error.text' | translate }}</p>
        <ion-button fill="outline" (click)="retry.emit()">{{ 'generic-error.tryAgain' | translate }}</ion-button>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--velmo-space-4);
    }
    :host-context(.velmo-page),
    :host-context(app-page-layout) {
      margin-block-end: var(--velmo-space-3);
      padding: 0;
    }
    :host-context(.velmo-card) .velmo-card {
      border: 0;
      background: none;
      box-shadow: none;
    }
    div p {
      margin: 0;
    }
  `,
})
export class LoadFailureComponent {
  readonly isEmpty = input(false);
  /** Emits when the user taps "Try again". */
  readonly retry = output();
}

/** Template context with the value of the loader. The getter makes sure that the template renders the latest value. */
class LoadedContext<T> {
  constructor(private readonly loader: Signal<LoadState<T> | undefined>) {}

  get $implicit(): T | undefined {
    return this.loader()?.value();
  }
}

/**
 * Renders its element when a `DataLoader` has a value. Until then it renders a placeholder, an error message, or a
 * message that nothing was found.
 *
 *     <app-mosques *appLoaded="mosques; skeleton: 'services'; let mosques" [items]="mosques" />
 */
@Directive({ selector: '[appLoaded]' })
export class LoadedDirective<T> {
  /** The loader whose value is displayed. Without a loader, the element is always visible. */
  readonly appLoaded = input.required<LoadState<T> | undefined>();
  readonly appLoadedSkeleton = input('information');

  private readonly viewContainer = inject(ViewContainerRef);
  private readonly content = inject<TemplateRef<{ $implicit?: T }>>(TemplateRef);

  private readonly visibleState = computed(() => {
    const loader = this.appLoaded();
    const hasContent = !loader || loader.value() !== undefined;
    return hasContent ? 'content' : loader.state();
  });

  constructor() {
    effect(() => {
      const state = this.visibleState();
      this.viewContainer.clear();
      if (state === 'content') this.showContent();
      if (state === 'loading') this.showPlaceholder();
      if (state === 'failed') this.showMessage({ isEmpty: false });
      // The call has succeeded, but has returned no value.
      if (state === 'loaded') this.showMessage({ isEmpty: true });
    });
  }

  private showContent() {
    this.viewContainer.createEmbeddedView(this.content, new LoadedContext(this.appLoaded));
  }

  private showPlaceholder() {
    this.viewContainer.createComponent(SkeletonLoaderComponent).setInput('type', this.appLoadedSkeleton());
  }

  /** Shows that nothing was found, or an error with the button "Try again". */
  private showMessage({ isEmpty }: { isEmpty: boolean }) {
    const message = this.viewContainer.createComponent(LoadFailureComponent);
    message.setInput('isEmpty', isEmpty);
    message.instance.retry.subscribe(() => this.appLoaded()?.reload());
  }

  static ngTemplateContextGuard<T>(_: LoadedDirective<T>, context: unknown): context is { $implicit: T | undefined } {
    return !!context;
  }
}
