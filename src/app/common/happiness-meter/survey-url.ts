import { settings } from '../../settings';

export interface SurveyData {
  Type: 'transaction' | 'application';
  Email?: string;
  Username?: string;
  Mobile?: string;
  ServiceCode?: string;
  TransactionId?: string;
  Source: string;
  isGlobal: boolean;
}

/** Returns the URL of the survey page, either for a submitted request or for the whole app. */
export function getSurveyUrl(data: SurveyData, lang: string, theme: string, signedIn: boolean): string {
  const appParameters = { type: data.Type, lang, source: signedIn ? 'LOCAL' : 'ANONYMOUS' };
  const requestParameters = {
    type: data.Type,
    email: data.Email,
    username: data.Username,
    mobile: data.Mobile,
    lang,
    serviceCode: data.ServiceCode,
    transactionId: data.TransactionId,
    source: data.Source,
  };
  const query = formatQuery(data.isGlobal ? appParameters : requestParameters);
  // The survey expects the colour without URL encoding.
  const color = theme === 'blackTheme' ? 'black' : '#175a63';
  return `${settings.survey}?${query}&themecolor=${color}`;
}

/** Formats query parameters. Leaves out those without a value. */
function formatQuery(parameters: Record<string, string | undefined>): string {
  return Object.entries(parameters)
    .filter(([, value]) => !!value)
    .map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
    .join('&');
}
