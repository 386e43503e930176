/** Texts and options of a message dialog. The texts are translated and may contain simple HTML. */
export interface DialogData {
  title: string;
  message: string;
  /** Number of a submitted request. Only the "Ok" button closes a dialog with a request number. */
  code?: string;
  /** Name or number of the item that a question is about, for example of the permit to cancel. */
  subject?: string;
  /** Adds a "Cancel" button. With 'yes', the buttons are "Yes" and "No" instead of "Confirm" and "Cancel". */
  confirm?: boolean | 'yes';
  /** Whether only the buttons below the message close the dialog, so that an accidental tap does not discard data. */
  requiresButton?: boolean;
  /**
   * Whether the dialog closes when another page opens. `open()` then never resolves, so that the caller does not
   * continue.
   */
  closesOnNavigation?: boolean;
  error?: boolean;
  /** Whether the message is aligned to the start of the line instead of centred. */
  isSideAlignment?: boolean;
  isNarrow?: boolean;
  /** Has no effect. The back button closes every dialog that a tap outside closes. */
  triggerCloseCLick?: boolean;
}

export type DialogResult = 'onConfirm' | undefined;
