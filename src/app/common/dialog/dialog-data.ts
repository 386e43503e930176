/** Texts and options of a message dialog. The texts are translated and may contain simple HTML. */
export interface DialogData {
  title: string;
  message: string;
  /** Number of a submitted request that the dialog shows. */
  code?: string;
  /** Name or number that the dialog shows below the message, for example the number of the permit to cancel. */
  subject?: string;
  /**
   * Adds a "Cancel" button. With 'yes', the buttons are "Yes" and "No" instead of "Confirm" and "Cancel". With
   * 'tryAgain', the first button is "Try again".
   */
  confirm?: boolean | 'yes' | 'tryAgain';
  /** Whether the dialog stays open until the user clicks one of the buttons below the message. */
  needsAnswer?: boolean;
  error?: boolean;
  /** Whether the message is aligned to the start of the line instead of centred. */
  isSideAlignment?: boolean;
  isNarrow?: boolean;
  /** Has no effect on the dialog. */
  triggerCloseCLick?: boolean;
}

export type DialogResult = 'onConfirm' | undefined;
