/**
 * Every address, key and identifier that a deployment sets. The values here are those of the local back office,
 * which serves the app, its API and the stand-ins of all outside services from one address.
 */
const host = globalThis.location?.origin ?? 'http://localhost:4200';

export interface EnvironmentSettings {
  /** The back office's REST API, without a trailing slash. */
  apiRoot: string;
  /** The same with a trailing slash: images and documents of the API are addressed below it. */
  baseUrl: string;
  /** The department's e-services portal, with a trailing slash; shared links are made of it and a page's path. */
  sharePages: string;
  /** The local-storage keys of the signed-in user. */
  velmoKey: string;
  velmoUser: string;
  /**
   * Where the web flow of the national digital identity begins. Its `redirect_uri` is the page `authstate.html` of the web
   * app, at the origin and in the folder where people open it: nowhere else does the app learn who has signed in. A
   * sign-out comes back there, too.
   */
  UAEPassURL: string;
  production: boolean;
}

export const environment: EnvironmentSettings = {
  apiRoot: `${host}/API`,
  baseUrl: `${host}/API/`,
  sharePages: `${host}/portal/`,
  velmoKey: 'velmo_key',
  velmoUser: 'velmo_user',
  UAEPassURL:
    `${host}/identity-provider/idshub/authorize?response_type=code&client_id=crtre_diq_bugv` +
    `&scope=urn:uae:digitalid:profile:general&state=bG9jYWxzdGF0ZTEyMzQ1Njc4` +
    `&redirect_uri=${host}/authstate.html&acr_values=urn:safelayer:tws:policies:authentication:level:low`,
  production: false,
};

export const settings = {
  /** The API root that clients use when they are given none. */
  defaultApiRoot: `${host}/API`,
  /** The identity service, which keeps passwords and logins. */
  identityRoot: `${host}/Identity`,

  /** The national digital identity. */
  identityProvider: {
    root: `${host}/identity-provider`,
    /** The department's client identifier for the token request after an identity sign-in. */
    clientId: '5E71A0C4-2B9D-4F83-96DA-7C1E08B4F2A5',
    /** The department's client identifier at the provider, for sign-ins through the identity's own app. */
    appClientId: 'crtre_diq_mobile',
    /** The address to which the provider returns after a sign-out that nobody sees. */
    portal: `${host}/portal/`,
    apiServer: `${host}/API`,
  },

  /** The service catalogue of the department's old web site, for services that this app doesn't offer yet. */
  oldWebsite: { ar: `${host}/old-site/ar/services`, en: `${host}/old-site/en/services` },

  /** Where a visitor's device gets the riddle by which it shows that no machine sends a request. */
  captchaUrl: `${host}/API/human-check`,

  survey: `${host}/HappinessMeter/PostDataMobile.aspx`,
  /** The live chat that the service search leads to. */
  liveChatPage: `${host}/chatar/Chatlogin.aspx?lang=arb&queue_id=402&page=H&chatid=57`,
  liveChat: {
    root: `${host}/chat`,
    english: 'Qw3Rt5Yu7Io9Pa2Sd4Fg6Hj8Kl1Zx0Cv',
    arabic: 'Nb5Mv7Xc9Zq2Wl4Ek6Rj8Th1Yg3Uf0Di',
  },

  /** The government's complaints and suggestions service, and the department's identifier there. */
  complaints: { url: `${host}/complaints/case-generate`, entity: 'velmo' },

  /** The department's own site, with a trailing slash; its pages follow under the language. Links without a host lead there. */
  website: `${host}/website/`,
  /** The categories of Ramadan events that have an icon of their own. */
  ramadanCategories: {
    islamic: '3f0c8a52-6d1e-4b7a-9c35-8e2f10b4d6a1',
    community: 'a94d27e6-15b8-4c03-b7f2-60c9d3e8157b',
  },
  /** How the department is reached. */
  contact: {
    mainBuilding: { latitude: 25.2365, longitude: 55.3172 },
    email: 'info@velmo.example',
    telephone: '+971-4-321-0000',
    fax: '+971-4-321-0001',
    postOfficeBox: '1134',
    /** One number for all offices. */
    callCentre: '800-83566',
  },
  /** The department's main building on a map. */
  mainBuilding: `${host}/website/main-building`,
  /** What the department's site tells about its prayer-times app. */
  prayerTimesPage: `${host}/website/zerim`,
  socialMedia: {
    twitter: `${host}/social-media/twitter`,
    facebook: `${host}/social-media/facebook`,
    instagram: `${host}/social-media/instagram`,
    youtube: `${host}/social-media/youtube`,
  },

  stores: {
    thisApp: { ios: `${host}/stores/ios/velmo`, android: `${host}/stores/android/velmo` },
    prayerTimes: { ios: `${host}/stores/ios/zerim`, android: `${host}/stores/android/zerim` },
    mirrowen: { ios: `${host}/stores/ios/mirrowen`, android: `${host}/stores/android/mirrowen` },
  },

  /**
   * The key of the map service, whose scripts `src/index.html` must then admit: https://maps.googleapis.com. Without a
   * key the app shows a small map of its own in the browser; on a phone a place can only be typed.
   */
  mapKey: '',
  /** The form that applicants for a tent fill, sign and upload again. */
  tentTemplateDocument: 'e2772b21-08ae-ee11-b824-00155d0195a8',
};
