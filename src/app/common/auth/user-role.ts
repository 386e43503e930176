/** Role codes of accounts. The data of a route lists the roles that may open it. */
export enum UserRole {
  Charity = 266990000,
  Islamic_Institutes = 266990001,
  Memorization_Center = 266990002,
  Governmental_Entity = 266990003,
  Other = 266990004,
  Individual = 266990005,
  SpecialCategory = 266990006,
  /** Allows visitors to open the route. */
  Anonymous = 1,
  /** Allows individuals who are registered as donors to open the route. */
  Individual_Donor = 2,
}
