/** What the message dialog shows; title and message are translated and may hold simple markup. */
export interface DialogData {
  title: string;
  message: string;
  /** A request number: the dialog shows it, and closes by its "Ok" button alone. */
  code?: string;
  /** Whom or what a question is about, as it was typed. */
  subject?: string;
  /** A question: beside "Confirm" stands "Cancel". Where that could mean either, they are "Yes" and "No". */
  confirm?: boolean | 'yes';
  /** A question whose "No" costs something: nothing but a button answers it. */
  requiresButton?: boolean;
  /** It closes when another page comes. Whoever waits for the answer waits for ever then. */
  closesOnNavigation?: boolean;
  error?: boolean;
  /** A long text, aligned to the reading side. */
  isSideAlignment?: boolean;
  isNarrow?: boolean;
  /** The device's back button closes the dialog, as it does with every dialog that a tap outside closes. */
  triggerCloseCLick?: boolean;
}

export type DialogResult = 'onConfirm' | undefined;
