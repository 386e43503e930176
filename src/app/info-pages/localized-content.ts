import { computed, inject, Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Language, LanguageService } from '../common/language.service';

/** Returns a signal with the content in the current language. */
export function getLocalizedContent<T>(contents: Record<Language, T>): Signal<T> {
  const language = toSignal(inject(LanguageService).languageSubject);
  return computed(() => contents[language() === 'en' ? 'en' : 'ar']);
}
