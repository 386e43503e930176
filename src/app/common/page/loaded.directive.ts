import {
  afterNextRender,
  Component,
  computed,
  Directive,
  effect,
  inject,
  Injector,
  input,
  Signal,
  TemplateRef,
  untracked,
  ViewContainerRef,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DataLoader } from './data-page';
import { SkeletonLoaderComponent } from './skeleton-loader.component';

/** Message that the data could not be loaded, or that nothing was found. */
@Component({
  selector: 'app-load-failure',
  imports: [TranslatePipe],
  template: `
    <p class="velmo-card velmo-empty" [attr.role]="isEmpty() ? 'status' : 'alert'">
      {{ (isEmpty() ? 'not-found.noItemsFound' : 'generic-error.text') | translate }}
    </p>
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
    :host-context(.velmo-card) p {
      border: 0;
      background: none;
      box-shadow: none;
    }
  `,
})
export class LoadFailureComponent {
  readonly isEmpty = input(false);
}

/** The signals of a `DataLoader` that the directive `appLoaded` reads. */
export type LoadState<T> = {
  readonly [K in 'value' | 'isLoading' | 'hasFailed' | 'hasSettled']: Signal<ReturnType<DataLoader<T>[K]>>;
};

/** What the directive `appLoaded` renders: the loaded content, or a replacement for it. */
type VisibleState = 'content' | 'placeholder' | 'failure' | 'empty' | 'nothing';

/**
 * Renders its element when a `DataLoader` has a value. Until then it renders a placeholder, an error message, or a
 * message that nothing was found.
 *
 *     <app-mosques *appLoaded="mosques; skeleton: 'services'; let mosques" [items]="mosques" />
 *
 * With `keepContent: true`, the old value stays visible while a new one is loading. Without it, the old value and its
 * scroll position come back if the new call fails.
 */
@Directive({ selector: '[appLoaded]' })
export class LoadedDirective<T> {
  /** The loader whose value is displayed. Without a loader, the element is always visible. */
  readonly appLoaded = input.required<LoadState<T> | undefined>();
  readonly appLoadedSkeleton = input('information');
  readonly appLoadedKeepContent = input(false);

  private readonly state = computed((): VisibleState => {
    const loader = this.appLoaded();
    if (!loader) return 'content';
    const hasValue = loader.value() !== undefined;
    const keepsContent = hasValue && this.appLoadedKeepContent();
    if (loader.isLoading() && !keepsContent) return 'placeholder';
    if (hasValue) return 'content';
    if (loader.hasFailed()) return 'failure';
    return loader.hasSettled() ? 'empty' : 'nothing';
  });

  private readonly viewContainer = inject(ViewContainerRef);
  private readonly injector = inject(Injector);
  private readonly content = inject<TemplateRef<{ $implicit?: T }>>(TemplateRef);
  /** Distance of the parent element from the top of the screen before a placeholder replaced the content, in pixels. */
  private topBeforePlaceholder?: number;
  /** Distance of the parent element from the top of the screen while the placeholder is visible, in pixels. */
  private topWithPlaceholder?: number;

  constructor() {
    effect(() => {
      const state = this.state();
      const previousTop = this.getTopOfParentElement();
      this.viewContainer.clear();
      this.renderContentOrReplacement(state);
      if (state === 'placeholder') {
        this.runAfterRender(() => {
          this.topBeforePlaceholder = previousTop;
          this.topWithPlaceholder = this.getTopOfParentElement();
        });
      }
      if (state === 'content') {
        const hasUserScrolled = previousTop !== this.topWithPlaceholder;
        const isOldContent = !hasUserScrolled && untracked(() => this.appLoaded()?.hasFailed());
        if (isOldContent) this.runAfterRender(() => this.restoreScrollPosition());
      }
    });
  }

  private renderContentOrReplacement(visibleState: VisibleState) {
    if (visibleState === 'content') this.viewContainer.createEmbeddedView(this.content, this.createTemplateContext());
    if (visibleState === 'placeholder') {
      this.viewContainer.createComponent(SkeletonLoaderComponent).setInput('type', this.appLoadedSkeleton());
    }
    if (visibleState === 'failure' || visibleState === 'empty') {
      this.viewContainer.createComponent(LoadFailureComponent).setInput('isEmpty', visibleState === 'empty');
    }
  }

  /**
   * Creates the template context. Its value is a getter, so that the template always renders the latest value of the
   * loader.
   */
  private createTemplateContext(): { $implicit?: T } {
    const getValue = () => this.appLoaded()?.value();
    return {
      get $implicit() {
        return getValue();
      },
    };
  }

  private runAfterRender(action: () => void) {
    afterNextRender(action, { injector: this.injector });
  }

  private getParentElement(): Element | null {
    return this.viewContainer.element.nativeElement.parentElement;
  }

  private getTopOfParentElement(): number | undefined {
    return this.getParentElement()?.getBoundingClientRect().top;
  }

  /** Restores the scroll position that the content had before the placeholder replaced it. */
  private restoreScrollPosition() {
    const scrollArea = this.getParentElement()?.closest('ion-content');
    const distance = this.getTopOfParentElement()! - this.topBeforePlaceholder!;
    scrollArea?.scrollByPoint?.(0, distance, 0);
  }

  static ngTemplateContextGuard<T>(_: LoadedDirective<T>, context: unknown): context is { $implicit: T | undefined } {
    return !!context;
  }
}
