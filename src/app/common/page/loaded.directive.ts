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

/** Stands in the place of what could not be read, or has brought nothing. */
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

/** What the content needs to know of a `Load`. */
export type LoadState<T> = {
  readonly [K in 'value' | 'isLoading' | 'hasFailed' | 'hasSettled']: Signal<ReturnType<DataLoader<T>[K]>>;
};

/**
 * Shows its element once an answer is there. While it is awaited, a placeholder stands there; when it could not be read,
 * or has brought nothing, and nothing was shown before, a text that says so.
 *
 *     <app-mosques *appLoaded="mosques; skeleton: 'services'; let mosques" [items]="mosques" />
 *
 * With `keeps: true` what is shown stays while the next answer is awaited. What was shown before a question that fails
 * comes back to where it was.
 */
@Directive({ selector: '[appLoaded]' })
export class LoadedDirective<T> {
  /** Nothing when there is nothing to wait for. */
  readonly appLoaded = input.required<LoadState<T> | undefined>();
  readonly appLoadedSkeleton = input('information');
  readonly appLoadedKeepContent = input(false);

  private readonly state = computed(() => {
    const loader = this.appLoaded();
    if (!loader) return 'content';
    const isFirst = loader.value() === undefined;
    if (loader.isLoading() && (isFirst || !this.appLoadedKeepContent())) return 'placeholder';
    if (!isFirst) return 'content';
    return loader.hasFailed() ? 'failure' : loader.hasSettled() ? 'empty' : 'nothing';
  });

  constructor() {
    const viewContainer = inject(ViewContainerRef);
    const injector = inject(Injector);
    const runAfterRender = (action: () => void) => afterNextRender(action, { injector });
    const getParentElement = (): Element | null => viewContainer.element.nativeElement.parentElement;
    const getTop = () => getParentElement()?.getBoundingClientRect().top;
    /** Where the content stood before a placeholder took its place, and where that came to stand. */
    let shift: { from?: number; to?: number } = {};
    const content = inject<TemplateRef<{ $implicit?: T }>>(TemplateRef);
    const getValue = () => this.appLoaded()?.value();
    const context = {
      get $implicit() {
        return getValue();
      },
    };
    effect(() => {
      const state = this.state();
      const previousTop = getTop();
      viewContainer.clear();
      if (state === 'content') viewContainer.createEmbeddedView(content, context);
      else if (state === 'failure' || state === 'empty')
        viewContainer.createComponent(LoadFailureComponent).setInput('isEmpty', state === 'empty');
      else if (state === 'placeholder')
        viewContainer.createComponent(SkeletonLoaderComponent).setInput('type', this.appLoadedSkeleton());

      if (state === 'placeholder') runAfterRender(() => (shift = { from: previousTop, to: getTop() }));
      // what was shown before is back where it was, unless the person has gone on meanwhile
      else if (state === 'content' && previousTop === shift.to && untracked(() => this.appLoaded()?.hasFailed()))
        runAfterRender(() =>
          getParentElement()
            ?.closest('ion-content')
            ?.scrollByPoint?.(0, getTop()! - shift.from!, 0),
        );
    });
  }

  static ngTemplateContextGuard<T>(_: LoadedDirective<T>, context: unknown): context is { $implicit: T | undefined } {
    return !!context;
  }
}
