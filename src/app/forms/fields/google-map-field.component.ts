import { Component, DestroyRef, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { catchError, of, startWith, Subject, switchMap, tap, timer } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { cleanText } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
import { MapComponent } from '../../device/maps/map.component';
import { MapService } from '../../device/maps/map.service';
import {
  AddressSuggestion,
  findPlaceName,
  getPlaceNameInText,
  loadAddressSuggestions,
  matchesPlace,
} from '../../device/maps/place-names';
import { DevicePosition, toPosition } from '../../device/position.service';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

/** A place: without co-ordinates while its address is only typed. */
export interface MapLocation {
  lat: number | string;
  long: number | string;
  address: string;
}

/** What was chosen by its name or on the map, and how the text names it. The position of a name may still be on its way. */
interface Place {
  name: string;
  position?: DevicePosition;
}

const SEARCH_DEBOUNCE = 200;

/** A search for a place, and the place on a map, where its marker can be moved. */
@Component({
  selector: 'app-google-map-field',
  imports: [FieldInputDirective, IonIcon, MapComponent, InputContainerComponent, TranslatePipe],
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
        [attr.aria-activedescendant]="activeIndex() < 0 ? null : id + '-place-' + activeIndex()"
        [disabled]="!!props.disabled"
        [placeholder]="'forms.labels.enterLocation' | translate"
        [value]="excutionPlace()"
        (input)="setExcutionPlace(search.value)"
        (keydown)="onKeydown($event)"
        (focus)="onFocus()"
        (blur)="onBlur()"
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
          [attr.aria-selected]="$index === activeIndex()"
          (pointerdown)="$event.preventDefault()"
          (click)="selectSuggestion(place)"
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
          (dragRejected)="common.showMessageBar(translate.instant('forms.labels.holdMarker'))"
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
  private readonly destroyRef = inject(DestroyRef);
  private readonly element: Element = inject(ElementRef).nativeElement;

  /** The text of the search box. */
  protected readonly excutionPlace = signal('');
  /** Where the marker stands, if there is one. */
  protected readonly marker = signal<DevicePosition | undefined>(undefined);
  protected readonly suggestions = signal<AddressSuggestion[]>([]);
  /** The suggestion that Enter takes: the only one, or the one that the arrow keys have reached. */
  protected readonly activeIndex = signal(-1);

  private readonly searchText = new Subject<string>();
  /** The text for which the suggestions were asked. */
  private suggestionsText = '';
  private place: Place = { name: '' };
  /** What the page has filled in, until somebody corrects it. */
  private storedPlace?: Place;
  private storedPlaceLookup?: Promise<void>;
  private lastValue?: MapLocation;
  private hasFocus = false;
  /** The text is as it was meant: somebody has pressed Enter, or left the box. */
  private isCommitted = false;

  constructor() {
    super();
    this.searchText
      .pipe(
        switchMap((text) => {
          const debouncedSearch = timer(SEARCH_DEBOUNCE).pipe(
            switchMap(() => loadAddressSuggestions(this.maps, text, this.hasCoordinates)),
          );
          const searchResults = text ? debouncedSearch.pipe(catchError(() => of([]))) : of([]);
          return searchResults.pipe(tap((suggestions) => this.setSuggestions(suggestions, text)));
        }),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.isCommitted && this.selectMatchingSuggestion());
  }

  ngOnInit() {
    const { formControl } = this;
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((value) => value !== this.lastValue && this.applyFormValue(value));
  }

  protected setExcutionPlace(text: string) {
    const address = cleanText(text);
    this.isCommitted = false;
    if (!address) this.clearPlace();
    this.getAddress(this.place, text);
    this.searchText.next(address);
  }

  protected async selectSuggestion({ address, loadPosition, text }: AddressSuggestion) {
    const name = cleanText(address);
    const place = this.getAddress({ name }, cleanText(text));
    this.searchText.next('');
    const position = await loadPosition().catch(() => undefined);
    if (position && this.place === place) this.getAddress({ name, position });
  }

  /** The place counts at once. Its address follows, and takes the place of the former one; what somebody has added stays. */
  protected async markerDragEnd(position: DevicePosition) {
    dispatchInputEvent(this.element);
    const { name } = this.place;
    const text = cleanText(this.excutionPlace());
    const containsPlaceName = !!findPlaceName(text, name);
    const place = this.getAddress({ name: containsPlaceName ? name : text, position });
    const [address] = await Promise.all([this.lookUpAddress(position), this.lookUpStoredPlace()]);
    const latestText = cleanText(this.excutionPlace());
    if (!address || this.place !== place || findPlaceName(latestText, address)) return;
    const [start, end] = (containsPlaceName && findPlaceName(latestText, place.name)) || [
      latestText.length,
      latestText.length,
    ];
    const before = latestText.slice(0, start) + (latestText && start === end ? ', ' : '');
    this.getAddress({ name: address, position }, before + address + latestText.slice(end));
  }

  private async lookUpAddress(position: DevicePosition): Promise<string> {
    const address = await this.maps.loadAddress(position).catch(() => undefined);
    return cleanText(address ?? '');
  }

  protected onKeydown(event: KeyboardEvent) {
    const suggestions = this.suggestions();
    const { length } = suggestions;
    const activeSuggestion = suggestions[this.activeIndex()];
    if (event.key === 'Enter' && activeSuggestion) this.selectSuggestion(activeSuggestion);
    else if (event.key === 'Enter') this.selectMatchingSuggestion();
    else if (!length) return;
    else if (event.key === 'ArrowDown') this.activateSuggestion((this.activeIndex() + 1) % length);
    else if (event.key === 'ArrowUp')
      this.activateSuggestion((this.activeIndex() <= 0 ? length : this.activeIndex()) - 1);
    else if (event.key === 'Escape') this.setSuggestions([]);
    else return;
    event.preventDefault();
    // as long as there is something to choose, the keyboard of a phone stays
    if (this.suggestions().length) event.stopPropagation();
  }

  private activateSuggestion(index: number) {
    this.activeIndex.set(index);
    this.element.querySelectorAll('[role=option]')[index].scrollIntoView({ block: 'nearest' });
  }

  /** A text that is no place yet is looked up again. */
  protected onFocus() {
    this.hasFocus = true;
    this.isCommitted = false;
    this.lookUpStoredPlace();
    const { address } = (this.formControl.value ?? {}) as Partial<MapLocation>;
    if (!this.hasCoordinates && address) this.searchText.next(address);
  }

  protected onBlur() {
    this.hasFocus = false;
    this.excutionPlace.update(cleanText);
    this.selectMatchingSuggestion();
    this.formControl.markAsTouched();
  }

  /** Whoever has ended his text meant the one place that is called so. Its suggestions may still be on their way. */
  private selectMatchingSuggestion() {
    this.isCommitted = true;
    const text = cleanText(this.excutionPlace());
    const matches = this.suggestions().filter(({ address }) => matchesPlace(text, address));
    if (this.suggestionsText === text && !this.hasCoordinates && matches.length === 1)
      this.selectSuggestion(matches[0]);
    else if (!this.hasFocus || this.hasCoordinates) this.setSuggestions([]);
  }

  private get hasCoordinates(): boolean {
    return !!this.formControl.value?.lat;
  }

  /** Only a text that names the place has its co-ordinates; the marker stays where it was. */
  private getAddress(place: Place, text = this.excutionPlace()): Place {
    this.place = place;
    this.activeIndex.set(-1);
    this.excutionPlace.set(text);
    if (place.position) this.marker.set(place.position);
    const address = cleanText(text);
    const { latitude, longitude } = (findPlaceName(address, place.name) && place.position) || {};
    this.lastValue = { lat: latitude ?? '', long: longitude ?? '', address };
    this.formControl.setValue(this.lastValue);
    return place;
  }

  /** Takes over a value that the page has set; a new field holds an empty list. */
  private applyFormValue(value: Partial<MapLocation> | null | undefined) {
    const { lat, long, address = '' } = value ?? {};
    this.clearPlace();
    this.excutionPlace.set('');
    if (!lat && !long && !address) return;
    this.storedPlace = this.getAddress({ name: cleanText(address), position: toPosition(lat, long) }, address);
  }

  /** Only the map tells which part of a stored text names the place. Whoever corrects the others keeps its position. */
  private lookUpStoredPlace(): Promise<void> | undefined {
    const { name = '', position } = this.storedPlace ?? {};
    this.storedPlace = undefined;
    if (name && position)
      this.storedPlaceLookup = this.lookUpAddress(position).then((address) => {
        const { place } = this;
        if (place.name !== name) return;
        place.name = getPlaceNameInText(name, address) ?? name;
        this.getAddress(place);
      });
    return this.storedPlaceLookup;
  }

  private clearPlace() {
    this.place = { name: '' };
    this.marker.set(undefined);
  }

  private setSuggestions(suggestions: AddressSuggestion[], text = '') {
    this.suggestionsText = text;
    this.suggestions.set(suggestions);
    this.activeIndex.set(suggestions.length === 1 && !this.hasCoordinates ? 0 : -1);
  }
}
