import { Component, DestroyRef, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of, startWith, Subject, switchMap, takeUntil, timer } from 'rxjs';
import { cleanText, getSearchWords } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { MapComponent } from '../../device/maps/map.component';
import { MapService, PlaceSuggestion } from '../../device/maps/map.service';
import { DevicePosition, toPosition } from '../../device/position.service';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

/** The value of a map field. `lat` and `long` are empty until the user has selected a place. */
export interface MapLocation {
  lat: number | string;
  long: number | string;
  address: string;
}

interface Place {
  name: string;
  position: DevicePosition;
}

/** Milliseconds without user input before the field loads suggestions. */
const SEARCH_DEBOUNCE = 200;

/** Form field for a place: an input with suggestions below it, and a map with a movable marker. */
@Component({
  selector: 'app-google-map-field',
  imports: [FieldInputDirective, IonIcon, MapComponent, InputContainerComponent, TranslatePipe],
  template: `
    <app-text-box>
      <input
        #search
        type="text"
        [appFieldInput]="field"
        [disabled]="!!props.disabled"
        [placeholder]="'forms.labels.enterLocation' | translate"
        [value]="inputText()"
        (input)="onAddressTyped(search.value)"
        (keydown.enter)="onEnter($event)"
        (focus)="searchAgain()"
        (blur)="onBlur()"
      />
      <ion-icon name="location-outline" aria-hidden="true" />
    </app-text-box>
    <p role="status">{{ suggestions().length ? ('forms.validations.chooseFromList' | translate) : '' }}</p>
    @if (suggestions().length) {
      <div class="velmo-choices">
        @for (suggestion of suggestions(); track suggestion) {
          <!-- The input keeps the focus on tap, so that no validation error appears. -->
          <button
            type="button"
            class="velmo-choice"
            (mousedown)="$event.preventDefault()"
            (click)="search.focus(); selectSuggestion(suggestion)"
          >
            {{ suggestion.address }}
          </button>
        }
      </div>
    }
    @if (selectedPlace(); as place) {
      @if (!props['hideMap']) {
        <app-map
          [center]="place.position"
          [markerName]="'forms.labels.mapMarker' | translate"
          [movable]="!props.disabled"
          (moved)="onMarkerMoved($event)"
        />
      }
    }
  `,
  styles: `
    p:not(:empty) {
      margin-block: var(--velmo-space-2);
      color: var(--velmo-muted);
      font-size: var(--velmo-text-sm);
    }
    button {
      width: 100%;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
    }
    app-map {
      margin-block-start: var(--velmo-space-2);
    }
  `,
})
export class GoogleMapFieldComponent extends FieldType<FieldTypeConfig> implements OnInit {
  private readonly maps = inject(MapService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly element: Element = inject(ElementRef).nativeElement;

  /** The text in the input. Unlike the address in the field value, it may end with a space while the user types. */
  protected readonly inputText = signal('');
  /** The place that the map shows. */
  protected readonly selectedPlace = signal<Place | undefined>(undefined);
  /** The text for which the field loads suggestions. An empty text removes them. */
  private readonly searchText = new Subject<string>();
  private readonly inputLeft = new Subject<void>();
  protected readonly suggestions = toSignal(this.searchText.pipe(switchMap((text) => this.loadSuggestions(text))), {
    initialValue: [],
  });
  /** The latest value that this field has set itself. All other values come from the page. */
  private latestOwnValue?: MapLocation;

  /** Selects each place that the page sets, for example from a stored request or a draft. */
  ngOnInit() {
    this.formControl.valueChanges
      .pipe(startWith(this.formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((value) => {
        // The field sets this value itself when the user selects a place.
        const isSetByPage = value !== this.latestOwnValue;
        if (isSetByPage) this.selectPlaceOfPage(value);
      });
  }

  /** Selects the place that the page has set. Without valid coordinates, keeps only the address. */
  private selectPlaceOfPage(location: Partial<MapLocation> | null | undefined) {
    // The value of an empty field is an empty list, which has none of these properties.
    const { lat, long } = location ?? {};
    // Some stored requests contain only coordinates, and null as the address.
    const address = location?.address ?? '';
    const position = toPosition(lat, long);
    if (position) {
      this.selectPlace({ name: address, position });
      return;
    }
    this.selectedPlace.set(undefined);
    this.inputText.set(address);
    // An address without coordinates is invalid, so that the user selects the place again.
    if (address) this.setValue(address);
  }

  /** Loads the places that match the text when the user has stopped typing. After an error, there are no suggestions. */
  private loadSuggestions(text: string) {
    if (!text) return of([]);
    // Each new text cancels this timer and the API call.
    return timer(SEARCH_DEBOUNCE).pipe(
      switchMap(() => this.maps.loadPlaceSuggestions(text)),
      catchError(() => of([])),
      // New suggestions would move the fields below, just when the user taps one of them.
      takeUntil(this.inputLeft),
    );
  }

  /** Whether the user still has to select a place for the address. */
  private get needsPlace(): boolean {
    const { lat, address }: Partial<MapLocation> = this.formControl.value ?? {};
    return !!address && !lat;
  }

  /** Searches for the address again when the user returns to the input without having selected a place. */
  protected searchAgain() {
    if (this.needsPlace) this.showSuggestions(this.formControl.value.address);
  }

  /** Keeps the focus until the user has selected a place. Otherwise, the form would close the on-screen keyboard. */
  protected onEnter(event: Event) {
    if (!this.needsPlace) return;
    event.preventDefault();
    event.stopPropagation();
  }

  /** Visible suggestions stay, because keyboard users leave the input to reach them. */
  protected onBlur() {
    this.inputLeft.next();
    this.inputText.update(cleanText);
    this.formControl.markAsTouched();
  }

  /** Keeps the coordinates while the text contains the selected place, so that the user can add a house number. */
  protected onAddressTyped(text: string) {
    const address = cleanText(text);
    if (!address) this.selectedPlace.set(undefined);
    const place = this.selectedPlace();
    const containsPlace = !!place && containsAllWords(address, place.name);
    if (containsPlace) {
      this.setValue(text, place.position);
      this.removeSuggestions();
    } else {
      // The value loses its coordinates. But `selectedPlace` stays, so that it gets them back if the user corrects a typo.
      this.setValue(text);
      this.showSuggestions(address);
    }
  }

  /** Shows the address of the suggestion at once, and adds its coordinates when they have loaded. */
  protected async selectSuggestion({ address, loadPosition }: PlaceSuggestion) {
    this.setValue(address);
    this.removeSuggestions();
    const valueBeforeLoad = this.formControl.value;
    const position = await loadPosition().catch(() => undefined);
    // Each change creates a new value object.
    const hasChangedMeanwhile = this.formControl.value !== valueBeforeLoad;
    if (hasChangedMeanwhile) return;
    if (position) {
      this.selectPlace({ name: address, position });
    } else {
      // The user can select the place again.
      this.showSuggestions(address);
    }
  }

  private showSuggestions(address: string) {
    this.searchText.next(address);
  }

  private removeSuggestions() {
    this.searchText.next('');
  }

  /** Selects the new position of the marker at once, and shows its address when it has loaded. */
  protected async onMarkerMoved(position: DevicePosition) {
    // A moved marker fires no `input` event. The page needs this event to detect unsaved changes.
    dispatchInputEvent(this.element);
    this.removeSuggestions();
    const { name } = this.selectedPlace()!;
    const { address } = this.formControl.value;
    this.selectedPlace.set({ name, position });
    this.setValue(address, position);
    // The address of the new position would delete what the user has added to the place, such as a house number.
    const hasAddition = address !== name && containsAllWords(address, name);
    if (!hasAddition) await this.replaceAddress(position);
  }

  /** Loads the address of the selected position and shows it, unless the user has changed the field meanwhile. */
  private async replaceAddress(position: DevicePosition) {
    const valueBeforeLoad = this.formControl.value;
    const address = await this.maps.loadAddress(position).catch(() => undefined);
    // Each change creates a new value object.
    const hasChangedMeanwhile = this.formControl.value !== valueBeforeLoad;
    if (address && !hasChangedMeanwhile) this.selectPlace({ name: address, position });
  }

  private selectPlace(place: Place) {
    this.selectedPlace.set(place);
    this.setValue(place.name, place.position);
  }

  /** Shows a text in the input, and stores it as the address without unwanted characters. */
  private setValue(text: string, position?: DevicePosition) {
    this.inputText.set(text);
    this.latestOwnValue = { lat: position?.latitude ?? '', long: position?.longitude ?? '', address: cleanText(text) };
    this.formControl.setValue(this.latestOwnValue);
  }
}

/** Whether a text contains all words of a place name, in any order. No text contains a place without a name. */
function containsAllWords(text: string, placeName: string): boolean {
  const words = getSearchWords(text);
  const placeWords = getSearchWords(placeName);
  return placeWords.length > 0 && placeWords.every((word) => words.includes(word));
}
