/** Content and options of a message dialog. Title and message are translated texts that may contain simple HTML. */
export interface DialogData {
  title: string;
  message: string;
  /** Request number. The dialog shows it, and closes only with its "Ok" button. */
  code?: string;
  /** Name or number of the record that the question is about. */
  subject?: string;
  /**
   * Shows a second button, "Cancel". With 'yes', the buttons are "Yes" and "No", for questions where "Cancel" is
   * ambiguous.
   */
  confirm?: boolean | 'yes';
  /** Whether only a button closes the dialog, because "No" would discard data. */
  requiresButton?: boolean;
  /** Whether the dialog closes when another page opens. The promise of the dialog then never resolves. */
  closesOnNavigation?: boolean;
  error?: boolean;
  /** Whether a long message is aligned to the start of the line instead of centred. */
  isSideAlignment?: boolean;
  isNarrow?: boolean;
  /** Has no effect. The back button closes every dialog that a tap outside closes. */
  triggerCloseCLick?: boolean;
}

export type DialogResult = 'onConfirm' | undefined;
