import { Component, computed, DestroyRef, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { locationOutline } from 'ionicons/icons';
import { catchError, debounceTime, defer, of, startWith, Subject, switchMap } from 'rxjs';
import { clean } from '../../common/entries';
import { tellEntry } from '../../common/navigation/begun-forms';
import { MapComponent } from '../../device/maps/map.component';
import { MapService, Suggestion } from '../../device/maps/map.service';
import { DevicePosition } from '../../device/position.service';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

/** A place: without co-ordinates while its address is only typed. */
export interface Location {
  lat: number | string;
  long: number | string;
  address: string;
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
  private readonly maps = inject(MapService);
  private readonly destroyed = inject(DestroyRef);
  private readonly element: Element = inject(ElementRef).nativeElement;

  /** The text of the search box. */
  protected readonly excutionPlace = signal('');
  private readonly position = signal<DevicePosition | undefined>(undefined);
  /** Where the marker stands, if there is one. */
  protected readonly marker = computed(() => {
    const position = this.position();
    return position?.latitude && position.longitude ? position : undefined;
  });
  protected readonly suggestions = signal<Suggestion[]>([]);
  /** The suggestion that the arrow keys have reached. */
  protected readonly active = signal(-1);

  private readonly typed = new Subject<string>();
  private written?: Location;
  private isEntered = false;

  constructor() {
    super();
    addIcons({ locationOutline });
    this.typed
      .pipe(
        debounceTime(PAUSE_IN_TYPING),
        switchMap((text) => (text ? defer(() => this.maps.suggest(text)).pipe(catchError(() => of([]))) : of([]))),
        takeUntilDestroyed(),
      )
      .subscribe((suggestions) => this.offer(suggestions));
  }

  ngOnInit() {
    const { formControl } = this;
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyed))
      .subscribe((value) => value !== this.written && this.read(value));
  }

  /** A text alone is no place yet: the map stays where it was, but the value loses its co-ordinates. */
  protected setExcutionPlace(text: string) {
    const address = clean(text);
    this.excutionPlace.set(text);
    if (!address) this.position.set(undefined);
    this.write({ lat: '', long: '', address });
    this.typed.next(address);
  }

  protected async choose({ address: name, locate }: Suggestion) {
    const address = clean(name);
    this.setExcutionPlace(address);
    this.suggest([]);
    this.typed.next('');
    const position = await locate().catch(() => undefined);
    if (position && this.excutionPlace() === address) this.getAddress(position, address);
  }

  protected async markerDragEnd(position: DevicePosition) {
    tellEntry(this.element);
    this.position.set(position);
    const address = await this.maps.addressAt(position).catch(() => undefined);
    if (address && this.position() === position) this.getAddress(position, address);
  }

  protected browse(event: KeyboardEvent) {
    const { length } = this.suggestions();
    if (!length) return;
    if (event.key === 'ArrowDown') this.active.update((index) => (index + 1) % length);
    else if (event.key === 'ArrowUp') this.active.update((index) => (index <= 0 ? length : index) - 1);
    else if (event.key === 'Enter') this.choose(this.suggestions()[Math.max(this.active(), 0)]);
    else if (event.key === 'Escape') this.suggest([]);
    else return;
    event.preventDefault();
  }

  /** A text that is no place yet is looked up again. */
  protected enter() {
    this.isEntered = true;
    const { lat, long, address } = (this.formControl.value ?? {}) as Partial<Location>;
    if (!lat && !long && address) this.typed.next(address);
  }

  protected leave() {
    this.isEntered = false;
    this.excutionPlace.update(clean);
    this.offer(this.suggestions());
    this.formControl.markAsTouched();
  }

  /** Offers places while the box is in use. Whoever has left it meant the one place that is called so. */
  private offer(suggestions: Suggestion[]) {
    this.suggest(this.isEntered ? suggestions : []);
    const name = nameOf(this.excutionPlace());
    const called = suggestions.filter(({ address }) => nameOf(address).startsWith(name));
    if (!this.isEntered && called.length === 1) this.choose(called[0]);
  }

  private getAddress(position: DevicePosition, address: string) {
    this.position.set(position);
    this.excutionPlace.set(address);
    this.write({ lat: position.latitude, long: position.longitude, address });
  }

  /** Takes over a value that the page has set; a new field holds an empty list. */
  private read(value: Partial<Location> | null | undefined) {
    const { lat, long, address } = value ?? {};
    if (lat || long || address)
      return this.getAddress({ latitude: Number(lat), longitude: Number(long) }, address ?? '');
    this.excutionPlace.set('');
    this.position.set(undefined);
  }

  private write(location: Location) {
    this.written = location;
    this.formControl.setValue(location);
  }

  private suggest(suggestions: Suggestion[]) {
    this.suggestions.set(suggestions);
    this.active.set(-1);
  }
}

/** "Al Quoz, Dubai" is also "Al Quoz - Dubai - United Arab Emirates". */
const nameOf = (address: string) => `${clean(address).toLowerCase()},`.replace(/\s+-\s+|\s*[,،]\s*/g, ',');
