export { ChoiceSheetComponent } from './choice-sheet.component';
export { DateSheetComponent } from './date-sheet.component';
export { HijriSheetComponent } from './hijri-sheet.component';
export { PickListComponent } from './pick-list.component';
