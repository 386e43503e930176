/** The role codes of accounts; route data lists them to say who may enter. */
export enum UserRole {
  Charity = 266990000,
  Islamic_Institutes = 266990001,
  Memorization_Center = 266990002,
  Governmental_Entity = 266990003,
  Other = 266990004,
  Individual = 266990005,
  SpecialCategory = 266990006,
  /** The route is open to visitors. */
  Anonymous = 1,
  /** The route is open to individuals who are marked as donors. */
  Individual_Donor = 2,
}
