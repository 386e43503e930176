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

/** Returns the URL of the survey page, without parameters that have no value. */
export function getSurveyUrl(data: SurveyData, lang: string, theme: string, signedIn: boolean): string {
  const parameters = data.isGlobal
    ? { type: data.Type, lang, source: signedIn ? 'LOCAL' : 'ANONYMOUS' }
    : {
        type: data.Type,
        email: data.Email,
        username: data.Username,
        mobile: data.Mobile,
        lang,
        serviceCode: data.ServiceCode,
        transactionId: data.TransactionId,
        source: data.Source,
      };
  const query: string[] = [];
  for (const [name, value] of Object.entries(parameters)) {
    if (value) query.push(`${name}=${encodeURIComponent(value)}`);
  }
  const color = theme === 'blackTheme' ? 'black' : '#175a63';
  return `${settings.survey}?${query.join('&')}&themecolor=${color}`;
}
