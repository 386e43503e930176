import { Component, DestroyRef, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { catchError, of, startWith, Subject, switchMap, tap, timer } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { clean } from '../../common/entries';
import { tellEntry } from '../../common/navigation/begun-forms';
import { MapComponent } from '../../device/maps/map.component';
import { MapService } from '../../device/maps/map.service';
import { findName, lookUp, means, nameAt, Offer } from '../../device/maps/place-names';
import { DevicePosition, positionAt } from '../../device/position.service';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

/** A place: without co-ordinates while its address is only typed. */
export interface Location {
  lat: number | string;
  long: number | string;
  address: string;
}

/** What was chosen by its name or on the map, and how the text names it. The position of a name may still be on its way. */
interface Place {
  name: string;
  position?: DevicePosition;
}

const PAUSE_IN_TYPING = 200;

/** A search for a place, and the place on a map, where its marker can be moved. */
@Component({
  selector: 'app-google-map-field',
  imports: [FieldInputDirective, IonIcon, MapComponent, TextBoxComponent, TranslatePipe],
  template: `
    <app-text-box>
      <input
        #search
        type="text"
        role="combobox"
        aria-autocomplete="list"
        [appFieldInput]="field"
        [attr.aria-controls]="id + '-places'"
        [attr.aria-expanded]="suggestions().length > 0"
        [attr.aria-activedescendant]="active() < 0 ? null : id + '-place-' + active()"
        [disabled]="!!props.disabled"
        [placeholder]="'forms.labels.enterLocation' | translate"
        [value]="excutionPlace()"
        (input)="setExcutionPlace(search.value)"
        (keydown)="browse($event)"
        (focus)="enter()"
        (blur)="leave()"
      />
      <ion-icon name="location-outline" aria-hidden="true" />
    </app-text-box>
    <div class="velmo-choices" role="listbox" [id]="id + '-places'" [attr.aria-label]="props.label">
      @for (place of suggestions(); track $index) {
        <button
          type="button"
          class="velmo-choice"
          role="option"
          tabindex="-1"
          [id]="id + '-place-' + $index"
          [attr.aria-selected]="$index === active()"
          (pointerdown)="$event.preventDefault()"
          (click)="choose(place)"
        >
          {{ place.address }}
        </button>
      }
    </div>
    @if (marker(); as marker) {
      @if (!props['hideMap']) {
        <app-map
          [center]="marker"
          [markerName]="'forms.labels.mapMarker' | translate"
          [movable]="!props.disabled"
          (moved)="markerDragEnd($event)"
          (refused)="common.showMessageBar(translate.instant('forms.labels.holdMarker'))"
        />
      }
    }
  `,
  styles: `
    .velmo-choices:empty {
      display: none;
    }
    button {
      width: 100%;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
    }
    [aria-selected='true'] {
      background: var(--velmo-tint);
    }
    app-map {
      margin-block-start: var(--velmo-space-2);
    }
  `,
})
export class GoogleMapFieldComponent extends FieldType<FieldTypeConfig> implements OnInit {
  protected readonly common = inject(CommonService);
  protected readonly translate = inject(TranslateService);
  private readonly maps = inject(MapService);
  private readonly destroyed = inject(DestroyRef);
  private readonly element: Element = inject(ElementRef).nativeElement;

  /** The text of the search box. */
  protected readonly excutionPlace = signal('');
  /** Where the marker stands, if there is one. */
  protected readonly marker = signal<DevicePosition | undefined>(undefined);
  protected readonly suggestions = signal<Offer[]>([]);
  /** The suggestion that Enter takes: the only one, or the one that the arrow keys have reached. */
  protected readonly active = signal(-1);

  private readonly typed = new Subject<string>();
  /** The text for which the suggestions were asked. */
  private offered = '';
  private place: Place = { name: '' };
  /** What the page has filled in, until somebody corrects it. */
  private stored?: Place;
  private recognised?: Promise<void>;
  private written?: Location;
  private isEntered = false;
  /** The text is as it was meant: somebody has pressed Enter, or left the box. */
  private isDone = false;

  constructor() {
    super();
    this.typed
      .pipe(
        switchMap((text) => {
          const asked = timer(PAUSE_IN_TYPING).pipe(switchMap(() => lookUp(this.maps, text, this.isPlace)));
          const suggested = text ? asked.pipe(catchError(() => of([]))) : of([]);
          return suggested.pipe(tap((suggestions) => this.suggest(suggestions, text)));
        }),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.isDone && this.settle());
  }

  ngOnInit() {
    const { formControl } = this;
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyed))
      .subscribe((value) => value !== this.written && this.read(value));
  }

  protected setExcutionPlace(text: string) {
    const address = clean(text);
    this.isDone = false;
    if (!address) this.forget();
    this.getAddress(this.place, text);
    this.typed.next(address);
  }

  protected async choose({ address, locate, text }: Offer) {
    const name = clean(address);
    const place = this.getAddress({ name }, clean(text));
    this.typed.next('');
    const position = await locate().catch(() => undefined);
    if (position && this.place === place) this.getAddress({ name, position });
  }

  /** The place counts at once. Its address follows, and takes the place of the former one; what somebody has added stays. */
  protected async markerDragEnd(position: DevicePosition) {
    tellEntry(this.element);
    const { name } = this.place;
    const text = clean(this.excutionPlace());
    const isNamed = !!findName(text, name);
    const place = this.getAddress({ name: isNamed ? name : text, position });
    const [address] = await Promise.all([this.addressAt(position), this.recognise()]);
    const newest = clean(this.excutionPlace());
    if (!address || this.place !== place || findName(newest, address)) return;
    const [start, end] = (isNamed && findName(newest, place.name)) || [newest.length, newest.length];
    const before = newest.slice(0, start) + (newest && start === end ? ', ' : '');
    this.getAddress({ name: address, position }, before + address + newest.slice(end));
  }

  private async addressAt(position: DevicePosition): Promise<string> {
    const address = await this.maps.addressAt(position).catch(() => undefined);
    return clean(address ?? '');
  }

  protected browse(event: KeyboardEvent) {
    const suggestions = this.suggestions();
    const { length } = suggestions;
    const marked = suggestions[this.active()];
    if (event.key === 'Enter' && marked) this.choose(marked);
    else if (event.key === 'Enter') this.settle();
    else if (!length) return;
    else if (event.key === 'ArrowDown') this.reach((this.active() + 1) % length);
    else if (event.key === 'ArrowUp') this.reach((this.active() <= 0 ? length : this.active()) - 1);
    else if (event.key === 'Escape') this.suggest([]);
    else return;
    event.preventDefault();
    // as long as there is something to choose, the keyboard of a phone stays
    if (this.suggestions().length) event.stopPropagation();
  }

  private reach(index: number) {
    this.active.set(index);
    this.element.querySelectorAll('[role=option]')[index].scrollIntoView({ block: 'nearest' });
  }

  /** A text that is no place yet is looked up again. */
  protected enter() {
    this.isEntered = true;
    this.isDone = false;
    this.recognise();
    const { address } = (this.formControl.value ?? {}) as Partial<Location>;
    if (!this.isPlace && address) this.typed.next(address);
  }

  protected leave() {
    this.isEntered = false;
    this.excutionPlace.update(clean);
    this.settle();
    this.formControl.markAsTouched();
  }

  /** Whoever has ended his text meant the one place that is called so. Its suggestions may still be on their way. */
  private settle() {
    this.isDone = true;
    const text = clean(this.excutionPlace());
    const called = this.suggestions().filter(({ address }) => means(text, address));
    if (this.offered === text && !this.isPlace && called.length === 1) this.choose(called[0]);
    else if (!this.isEntered || this.isPlace) this.suggest([]);
  }

  private get isPlace(): boolean {
    return !!this.formControl.value?.lat;
  }

  /** Only a text that names the place has its co-ordinates; the marker stays where it was. */
  private getAddress(place: Place, text = this.excutionPlace()): Place {
    this.place = place;
    this.active.set(-1);
    this.excutionPlace.set(text);
    if (place.position) this.marker.set(place.position);
    const address = clean(text);
    const { latitude, longitude } = (findName(address, place.name) && place.position) || {};
    this.written = { lat: latitude ?? '', long: longitude ?? '', address };
    this.formControl.setValue(this.written);
    return place;
  }

  /** Takes over a value that the page has set; a new field holds an empty list. */
  private read(value: Partial<Location> | null | undefined) {
    const { lat, long, address = '' } = value ?? {};
    this.forget();
    this.excutionPlace.set('');
    if (!lat && !long && !address) return;
    this.stored = this.getAddress({ name: clean(address), position: positionAt(lat, long) }, address);
  }

  /** Only the map tells which part of a stored text names the place. Whoever corrects the others keeps its position. */
  private recognise(): Promise<void> | undefined {
    const { name = '', position } = this.stored ?? {};
    this.stored = undefined;
    if (name && position)
      this.recognised = this.addressAt(position).then((address) => {
        const { place } = this;
        if (place.name !== name) return;
        place.name = nameAt(name, address) ?? name;
        this.getAddress(place);
      });
    return this.recognised;
  }

  private forget() {
    this.place = { name: '' };
    this.marker.set(undefined);
  }

  private suggest(suggestions: Offer[], text = '') {
    this.offered = text;
    this.suggestions.set(suggestions);
    this.active.set(suggestions.length === 1 && !this.isPlace ? 0 : -1);
  }
}
