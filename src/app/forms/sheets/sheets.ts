export { OptionSheetComponent } from './option-sheet.component';
export { DateSheetComponent } from './date-sheet.component';
export { HijriSheetComponent } from './hijri-sheet.component';
export { SelectModalComponent } from './select-modal.component';
