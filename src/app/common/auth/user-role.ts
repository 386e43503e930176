/** Codes of the account roles in the back office. */
export enum UserRole {
  Charity = 266990000,
  Islamic_Institutes = 266990001,
  Memorization_Center = 266990002,
  Governmental_Entity = 266990003,
  Other = 266990004,
  Individual = 266990005,
  SpecialCategory = 266990006,
  /** Not a role of an account: marks routes that visitors may open, too. */
  Anonymous = 1,
  /** Not a role of an account: marks routes that individuals may open if they are registered as donors. */
  Individual_Donor = 2,
}
