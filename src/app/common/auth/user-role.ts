/** Role codes of accounts. Routes list the roles that may open them. */
export enum UserRole {
  Charity = 266990000,
  Islamic_Institutes = 266990001,
  Memorization_Center = 266990002,
  Governmental_Entity = 266990003,
  Other = 266990004,
  Individual = 266990005,
  SpecialCategory = 266990006,
  /** Not the role of an account. Routes with this code are also open to visitors. */
  Anonymous = 1,
  /** Not the role of an account. Routes with this code are open to individuals who are registered as donors. */
  Individual_Donor = 2,
}
