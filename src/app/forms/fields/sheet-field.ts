import { Directive, ElementRef, inject, Type } from '@angular/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { ModalService, swipeToClose } from '../../common/page/modal.service';
import { FieldValueFormatter } from '../field-value-formatter.service';
import { FieldProps } from '../form-definition';
import { hasValue } from '../option-lists.service';

/** Base class of the fields whose value the user selects in a sheet or another modal. */
@Directive()
export abstract class SheetField extends FieldType<FieldTypeConfig<FieldProps>> {
  private readonly modals = inject(ModalService);
  private readonly formatter = inject(FieldValueFormatter);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** The field value as text in the current language. */
  protected get formattedValue() {
    return this.formatter.format(this.field, this.formControl.value);
  }

  /** Whether the user can clear the field. An input field of a new row can stay empty, although the row needs it. */
  protected get isOptional(): boolean {
    const { required, requiredInRow } = this.props;
    return !required || !!requiredInRow;
  }

  /**
   * Opens a sheet modal and returns the value that the user selects. Returns null after "Clear", and undefined if they
   * cancel.
   */
  protected openSheet<T>(component: Type<unknown>, inputs: object): Promise<T | null | undefined> {
    const clearable = this.isOptional && hasValue(this.formControl.value);
    return this.openModal<T | null>(component, { clearable, ...inputs }, { cssClass: 'velmo-sheet', ...swipeToClose });
  }

  /** Opens a modal and returns its result, or undefined if the user cancels. */
  protected async openModal<T>(component: Type<unknown>, inputs: object, modalOptions: object = {}) {
    const title = this.props.label!;
    const componentProps = { title, ...inputs };
    // During an animation, the keys that the user types would be lost.
    const animated = !this.isOperatedByKeyboard;
    const { data } = await this.modals.open<T>(component, title, { componentProps, animated, ...modalOptions });
    this.formControl.markAsTouched();
    return data;
  }

  /** Whether the user has opened the modal with the keyboard. Browsers show the focus of a button only then. */
  private get isOperatedByKeyboard(): boolean {
    return !!this.element.querySelector(':focus-visible');
  }

  protected setFieldValue(value: unknown) {
    this.formControl.setValue(value);
    this.props['onChange']?.({ value });
    dispatchInputEvent(this.element);
  }
}
