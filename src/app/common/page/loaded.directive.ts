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
import type { Load } from './data-page';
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
export type Awaited<T> = {
  readonly [K in 'answer' | 'loading' | 'failed' | 'settled']: Signal<ReturnType<Load<T>[K]>>;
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
  readonly appLoaded = input.required<Awaited<T> | undefined>();
  readonly appLoadedSkeleton = input('information');
  readonly appLoadedKeeps = input(false);

  private readonly stage = computed(() => {
    const load = this.appLoaded();
    if (!load) return 'content';
    const isFirst = load.answer() === undefined;
    if (load.loading() && (isFirst || !this.appLoadedKeeps())) return 'placeholder';
    if (!isFirst) return 'content';
    return load.failed() ? 'failure' : load.settled() ? 'empty' : 'nothing';
  });

  constructor() {
    const place = inject(ViewContainerRef);
    const injector = inject(Injector);
    const onceDrawn = (action: () => void) => afterNextRender(action, { injector });
    const around = (): Element | null => place.element.nativeElement.parentElement;
    const top = () => around()?.getBoundingClientRect().top;
    /** Where the content stood before a placeholder took its place, and where that came to stand. */
    let moved: { from?: number; to?: number } = {};
    const content = inject<TemplateRef<{ $implicit?: T }>>(TemplateRef);
    const answer = () => this.appLoaded()?.answer();
    const context = {
      get $implicit() {
        return answer();
      },
    };
    effect(() => {
      const stage = this.stage();
      const stood = top();
      place.clear();
      if (stage === 'content') place.createEmbeddedView(content, context);
      else if (stage === 'failure' || stage === 'empty')
        place.createComponent(LoadFailureComponent).setInput('isEmpty', stage === 'empty');
      else if (stage === 'placeholder')
        place.createComponent(SkeletonLoaderComponent).setInput('type', this.appLoadedSkeleton());

      if (stage === 'placeholder') onceDrawn(() => (moved = { from: stood, to: top() }));
      // what was shown before is back where it was, unless the person has gone on meanwhile
      else if (stage === 'content' && stood === moved.to && untracked(() => this.appLoaded()?.failed()))
        onceDrawn(() =>
          around()
            ?.closest('ion-content')
            ?.scrollByPoint?.(0, top()! - moved.from!, 0),
        );
    });
  }

  static ngTemplateContextGuard<T>(_: LoadedDirective<T>, context: unknown): context is { $implicit: T | undefined } {
    return !!context;
  }
}
