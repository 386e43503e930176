import { Component, DestroyRef, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { catchError, Observable, of, startWith, Subject, switchMap, tap, timer } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { cleanText } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/drafts';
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

/** The value of a map field. `lat` and `long` are empty until the user has selected a place. */
export interface MapLocation {
  lat: number | string;
  long: number | string;
  address: string;
}

/**
 * A selected place. `name` is its name in the typed address. `position` is missing while the coordinates are loading.
 */
interface Place {
  name: string;
  position?: DevicePosition;
}

/** Milliseconds without user input before the field loads suggestions. */
const SEARCH_DEBOUNCE = 200;

/** Form field for a place: an input with address suggestions, and a map with a movable marker. */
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
        [attr.aria-activedescendant]="highlightedIndex() < 0 ? null : id + '-place-' + highlightedIndex()"
        [disabled]="!!props.disabled"
        [placeholder]="'forms.labels.enterLocation' | translate"
        [value]="excutionPlace()"
        (input)="setExcutionPlace(search.value)"
        (keydown)="onKeydown($event)"
        (focus)="showSuggestionsOnFocus()"
        (blur)="selectMatchingSuggestionOnBlur()"
      />
      <ion-icon name="location-outline" aria-hidden="true" />
    </app-text-box>
    <div class="velmo-choices" role="listbox" [id]="id + '-places'" [attr.aria-label]="props.label">
      @for (suggestion of suggestions(); track $index) {
        <button
          type="button"
          class="velmo-choice"
          role="option"
          tabindex="-1"
          [id]="id + '-place-' + $index"
          [attr.aria-selected]="$index === highlightedIndex()"
          (pointerdown)="$event.preventDefault()"
          (click)="selectSuggestion(suggestion)"
        >
          {{ suggestion.address }}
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

  /** The text of the search input for places. */
  protected readonly excutionPlace = signal('');
  /** The position of the map marker, if there is one. */
  protected readonly marker = signal<DevicePosition | undefined>(undefined);
  protected readonly suggestions = signal<AddressSuggestion[]>([]);
  /** Index of the suggestion that the Enter key selects, or -1. The arrow keys change the index. */
  protected readonly highlightedIndex = signal(-1);

  private readonly searchText = new Subject<string>();
  /** The text for which the current suggestions were loaded. */
  private suggestionsText = '';
  private place: Place = { name: '' };
  /** The place that the page has set. Undefined after the user has started to edit the field. */
  private storedPlace?: Place;
  private storedPlaceLookup?: Promise<void>;
  /** The last field value that this component has set. All other values come from the page. */
  private lastValue?: MapLocation;
  private hasFocus = false;
  /** Whether the user has finished typing, with the Enter key or by leaving the input. */
  private hasFinishedTyping = false;

  constructor() {
    super();
    this.searchText
      .pipe(
        switchMap((text) => this.loadAndShowSuggestions(text)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        if (this.hasFinishedTyping) this.selectMatchingSuggestion();
      });
  }

  ngOnInit() {
    const { formControl } = this;
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((value) => {
        const isSetByPage = value !== this.lastValue;
        if (isSetByPage) this.showStoredLocation(value);
      });
  }

  /** Loads the suggestions for a text and shows them. */
  private loadAndShowSuggestions(searchText: string): Observable<AddressSuggestion[]> {
    return this.loadPlaceSuggestions(searchText).pipe(
      tap((suggestions) => this.showSuggestions(suggestions, searchText)),
    );
  }

  /** Loads suggestions when the user pauses typing. Emits an empty list if the API call fails. */
  private loadPlaceSuggestions(searchText: string): Observable<AddressSuggestion[]> {
    if (!searchText) return of([]);
    return timer(SEARCH_DEBOUNCE).pipe(
      switchMap(() => loadAddressSuggestions(this.maps, searchText, this.hasCoordinates)),
      catchError(() => of([])),
    );
  }

  /** Updates the field value and loads suggestions when the user edits the address. */
  protected setExcutionPlace(typedAddress: string) {
    const address = cleanText(typedAddress);
    this.hasFinishedTyping = false;
    if (!address) this.clearSelectedPlace();
    this.getAddress(this.place, typedAddress);
    this.searchText.next(address);
  }

  /** Shows the address of the selected suggestion in the input, then loads its coordinates. */
  protected async selectSuggestion({ address, loadPosition, text }: AddressSuggestion) {
    const name = cleanText(address);
    const place = this.getAddress({ name }, cleanText(text));
    this.searchText.next('');
    const position = await loadPosition().catch(() => undefined);
    const isStale = this.place !== place;
    if (position && !isStale) this.getAddress({ name, position });
  }

  /**
   * Stores the new position of the map marker after the user has moved it, then shows the address of this position in
   * the input.
   */
  protected async markerDragEnd(position: DevicePosition) {
    dispatchInputEvent(this.element);
    const text = cleanText(this.excutionPlace());
    const containsPlaceName = !!findPlaceName(text, this.place.name);
    // The user has deleted the place name from the address. The whole text becomes the new name, because a place
    // without a name in the address loses its coordinates.
    const name = containsPlaceName ? this.place.name : text;
    const place = this.getAddress({ name, position });

    const [address] = await Promise.all([
      this.loadAddressOfPosition(position),
      this.loadPlaceNameOfStoredAddressOnce(),
    ]);
    const isStale = this.place !== place;
    if (!address || isStale) return;

    this.showMarkerAddress(address, position, containsPlaceName ? place.name : undefined);
  }

  /**
   * Shows the address of the map marker in the input. It replaces the name of the former place, or follows the typed
   * text.
   */
  private showMarkerAddress(address: string, position: DevicePosition, formerPlaceName?: string) {
    const text = cleanText(this.excutionPlace());
    const containsAddress = !!findPlaceName(text, address);
    if (containsAddress) return;
    const replacedRange = formerPlaceName === undefined ? undefined : findPlaceName(text, formerPlaceName);
    this.getAddress({ name: address, position }, insertAddress(text, address, replacedRange));
  }

  /** Returns the address of a position, or an empty string if it cannot be loaded. */
  private async loadAddressOfPosition(position: DevicePosition): Promise<string> {
    const address = await this.maps.loadAddress(position).catch(() => undefined);
    return cleanText(address ?? '');
  }

  protected onKeydown(event: KeyboardEvent) {
    const isHandled = this.handleComboboxKey(event.key);
    if (!isHandled) return;
    event.preventDefault();
    // The form closes the on-screen keyboard on Enter. It must stay open while there are suggestions.
    if (this.suggestions().length) event.stopPropagation();
  }

  /** Handles the keys of a combobox: Enter, Escape and the vertical arrow keys. Returns false for all other keys. */
  private handleComboboxKey(key: string): boolean {
    const suggestions = this.suggestions();
    const highlightedIndex = this.highlightedIndex();
    const lastIndex = suggestions.length - 1;
    if (key === 'Enter') {
      if (suggestions[highlightedIndex]) this.selectSuggestion(suggestions[highlightedIndex]);
      else this.selectMatchingSuggestion();
      return true;
    }
    if (!suggestions.length) return false;
    switch (key) {
      case 'ArrowDown':
        this.highlightSuggestion(highlightedIndex < lastIndex ? highlightedIndex + 1 : 0);
        return true;
      case 'ArrowUp':
        this.highlightSuggestion(highlightedIndex > 0 ? highlightedIndex - 1 : lastIndex);
        return true;
      case 'Escape':
        this.showSuggestions([]);
        return true;
      default:
        return false;
    }
  }

  private highlightSuggestion(suggestionIndex: number) {
    this.highlightedIndex.set(suggestionIndex);
    this.element.querySelectorAll('[role=option]')[suggestionIndex].scrollIntoView({ block: 'nearest' });
  }

  /** Shows the suggestions again when the input gets the focus, if the user has not selected a place yet. */
  protected showSuggestionsOnFocus() {
    this.hasFocus = true;
    this.hasFinishedTyping = false;
    this.loadPlaceNameOfStoredAddressOnce();
    const { address } = (this.formControl.value ?? {}) as Partial<MapLocation>;
    if (!this.hasCoordinates && address) this.searchText.next(address);
  }

  protected selectMatchingSuggestionOnBlur() {
    this.hasFocus = false;
    this.excutionPlace.update(cleanText);
    this.selectMatchingSuggestion();
    this.formControl.markAsTouched();
  }

  /**
   * Selects the only suggestion that matches the text, after the user has pressed Enter or left the input. Runs again
   * when newer suggestions have loaded.
   */
  private selectMatchingSuggestion() {
    this.hasFinishedTyping = true;
    const match = this.hasCoordinates ? undefined : this.findSingleMatchingSuggestion();
    if (match) {
      this.selectSuggestion(match);
      return;
    }
    const canSelectSuggestion = this.hasFocus && !this.hasCoordinates;
    if (!canSelectSuggestion) this.showSuggestions([]);
  }

  /** Returns the suggestion that matches the text. Undefined if several match or if the suggestions are outdated. */
  private findSingleMatchingSuggestion(): AddressSuggestion | undefined {
    const text = cleanText(this.excutionPlace());
    const areSuggestionsOutdated = this.suggestionsText !== text;
    if (areSuggestionsOutdated) return undefined;
    const matches = this.suggestions().filter(({ address }) => matchesPlace(text, address));
    return matches.length === 1 ? matches[0] : undefined;
  }

  private get hasCoordinates(): boolean {
    return !!this.formControl.value?.lat;
  }

  /** Sets the selected place, shows its address in the input and updates the field value. Returns the place. */
  private getAddress(place: Place, text = this.excutionPlace()): Place {
    this.place = place;
    this.highlightedIndex.set(-1);
    this.excutionPlace.set(text);
    if (place.position) this.marker.set(place.position);

    const address = cleanText(text);
    // An address without the name of the selected place can mean another place, so the field value loses its
    // coordinates.
    const containsPlaceName = !!findPlaceName(address, place.name);
    const position = containsPlaceName ? place.position : undefined;
    this.lastValue = { lat: position?.latitude ?? '', long: position?.longitude ?? '', address };
    this.formControl.setValue(this.lastValue);
    return place;
  }

  /** Shows the location in the input and on the map after the page has set it as the field value. */
  private showStoredLocation(location: Partial<MapLocation> | null | undefined) {
    // A new field has an empty list as its value, and therefore none of these properties.
    const { lat, long, address = '' } = location ?? {};
    this.clearSelectedPlace();
    this.excutionPlace.set('');
    const isEmpty = !lat && !long && !address;
    if (isEmpty) return;
    this.storedPlace = this.getAddress({ name: cleanText(address), position: toPosition(lat, long) }, address);
  }

  /**
   * Finds the place name in a stored address, such as "Deira" in "Villa 12, Deira", unless this has already happened.
   * The user can then edit the house number without losing the coordinates.
   */
  private loadPlaceNameOfStoredAddressOnce(): Promise<void> | undefined {
    const { name, position } = this.storedPlace ?? {};
    this.storedPlace = undefined;
    if (name && position) this.storedPlaceLookup = this.loadPlaceNameOfStoredAddress(name, position);
    return this.storedPlaceLookup;
  }

  /** Finds the place name in a stored address: the part that is also in the address of its position on the map. */
  private async loadPlaceNameOfStoredAddress(storedAddress: string, position: DevicePosition) {
    const address = await this.loadAddressOfPosition(position);
    const { place } = this;
    const isStale = place.name !== storedAddress;
    if (isStale) return;
    place.name = getPlaceNameInText(storedAddress, address) ?? storedAddress;
    this.getAddress(place);
  }

  private clearSelectedPlace() {
    this.place = { name: '' };
    this.marker.set(undefined);
  }

  private showSuggestions(suggestions: AddressSuggestion[], searchText = '') {
    this.suggestionsText = searchText;
    this.suggestions.set(suggestions);
    const shouldActivateFirst = suggestions.length === 1 && !this.hasCoordinates;
    this.highlightedIndex.set(shouldActivateFirst ? 0 : -1);
  }
}

/** Returns the text with the address in place of the given range. Without a range, adds the address at the end. */
function insertAddress(text: string, address: string, replacedRange?: [start: number, end: number]): string {
  if (replacedRange) {
    const [start, end] = replacedRange;
    return text.slice(0, start) + address + text.slice(end);
  }
  return text ? `${text}, ${address}` : address;
}
