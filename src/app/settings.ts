/**
 * Server for local development, with the app, the back office and mocks of all external services. Each deployment must
 * replace the URLs, keys and IDs in this file.
 */
const host = globalThis.location?.origin ?? 'http://localhost:4200';

export interface EnvironmentSettings {
  /** URL of the REST API of the back office, without a trailing slash. */
  apiRoot: string;
  /** URL of the REST API with a trailing slash, for the URLs of images and documents. */
  baseUrl: string;
  /**
   * URL of the department's e-services portal, with a trailing slash. The app uses it for links that users share, and for
   * the sign-in with the national digital identity in the phone apps.
   */
  sharePages: string;
  /** Storage keys of the session token and the user. */
  velmoKey: string;
  velmoUser: string;
  /**
   * URL that starts the sign-in with the national digital identity in a browser. The `redirect_uri` must be the page
   * `authstate.html` of the web app, because only this page can handle the result. The phone apps replace it.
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
  /** API URL for API clients that are created without a URL. */
  defaultApiRoot: `${host}/API`,
  /** URL of the identity service, which stores passwords and signs users in. */
  identityRoot: `${host}/Identity`,

  /** The identity provider of the national digital identity. */
  identityProvider: {
    root: `${host}/identity-provider`,
    /** Client ID of the department for the token request after a sign-in. */
    clientId: '5E71A0C4-2B9D-4F83-96DA-7C1E08B4F2A5',
    /** Client ID of the department for sign-ins with the app of the identity provider. */
    appClientId: 'crtre_diq_mobile',
    /** URL to which the identity provider redirects after a sign-out. */
    portal: `${host}/portal/`,
    apiServer: `${host}/API`,
  },

  /** URLs of the service list on the old website of the department, for services that are not available in this app. */
  oldWebsite: { ar: `${host}/old-site/ar/services`, en: `${host}/old-site/en/services` },

  /** URL of the captcha that visitors must solve before they submit a request. */
  captchaUrl: `${host}/API/human-check`,

  survey: `${host}/HappinessMeter/PostDataMobile.aspx`,
  /** URL of the live chat with the department. */
  liveChatPage: `${host}/chatar/Chatlogin.aspx?lang=arb&queue_id=402&page=H&chatid=57`,
  liveChat: {
    root: `${host}/chat`,
    english: 'Qw3Rt5Yu7Io9Pa2Sd4Fg6Hj8Kl1Zx0Cv',
    arabic: 'Nb5Mv7Xc9Zq2Wl4Ek6Rj8Th1Yg3Uf0Di',
  },

  /** URL of the government website for complaints and suggestions, and the ID of the department on that website. */
  complaints: { url: `${host}/complaints/case-generate`, entity: 'velmo' },

  /**
   * URL of the department's website, with a trailing slash. Relative links in texts of the back office refer to this
   * website.
   */
  website: `${host}/website/`,
  /** IDs of the Ramadan event categories that have their own icon. */
  ramadanCategories: {
    islamic: '3f0c8a52-6d1e-4b7a-9c35-8e2f10b4d6a1',
    community: 'a94d27e6-15b8-4c03-b7f2-60c9d3e8157b',
  },
  /** Contact details of the department. */
  contact: {
    mainBuilding: { latitude: 25.2365, longitude: 55.3172 },
    email: 'info@velmo.example',
    telephone: '+971-4-321-0000',
    fax: '+971-4-321-0001',
    postOfficeBox: '1134',
    /** The phone number for all offices. */
    callCentre: '800-83566',
  },
  /** URL of a map with the main building of the department. */
  mainBuilding: `${host}/website/main-building`,
  /** URL of the page about the department's app for prayer times. */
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
   * API key of Google Maps. If you set one, also allow https://maps.googleapis.com in the content security policy of
   * `src/index.html`. Without a key, the app shows a simple map in the browser, and users of the phone apps type the
   * location instead.
   */
  mapKey: '',
  /** ID of the document template that applicants for a tent permit must fill in. */
  tentTemplateDocument: 'e2772b21-08ae-ee11-b824-00155d0195a8',
};
