/** An entry of the side menu, as `public/assets/menu/menu.json` holds it. */
export interface MenuItem {
  /** The translation key of the label. */
  title: string;
  /** The page to open, or an outside address; parents and actions have none. */
  url: string;
  hasChildren: boolean;
  children?: MenuItem[];
  /** Only for people who are signed in. */
  isAuth: boolean;
  /** Only for visitors. */
  showInGLobalOnly?: boolean;
  /** The address leads out of the app. */
  isExternal: boolean;
  action?: 'openHappinessMeter' | 'shareApp' | 'openLiveChat';
  /** Leads to the store page of another app of the department, named as in the settings. */
  openAppInStores?: 'prayerTimes' | 'mirrowen';
  /** The address of a picture before the label. */
  icon?: string;
}
