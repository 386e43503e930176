/*
 * Builds the list of nationalities for select fields, with Arabic and English names taken from the
 * region names of the runtime. The three-letter code yields the ID, from the JSON table or, where
 * that has null or no entry, from a computed one; the two-letter code yields the label. The ID
 * therefore does not depend on how the runtime spells a country.
 */
import codes from '../../src/app/accounts/nationality-codes.json';
import { createStableId, t, type Option } from '../text';

/** All countries with their three-letter and two-letter codes, for example "ARE:AE". */
const countries = `
  ABW:AW AFG:AF AGO:AO AIA:AI ALB:AL AND:AD ARE:AE ARG:AR ARM:AM ASM:AS ATA:AQ ATF:TF ATG:AG AUS:AU AUT:AT AZE:AZ
  BDI:BI BEL:BE BEN:BJ BFA:BF BGD:BD BGR:BG BHR:BH BHS:BS BIH:BA BLR:BY BLZ:BZ BMU:BM BOL:BO BRA:BR BRB:BB BRN:BN
  BTN:BT BVT:BV BWA:BW CAF:CF CAN:CA CCK:CC CHE:CH CHL:CL CHN:CN CIV:CI CMR:CM COD:CD COG:CG COK:CK COL:CO COM:KM
  CPV:CV CRI:CR CUB:CU CXR:CX CYM:KY CYP:CY CZE:CZ DEU:DE DJI:DJ DMA:DM DNK:DK DOM:DO DZA:DZ ECU:EC EGY:EG ERI:ER
  ESH:EH ESP:ES EST:EE ETH:ET FIN:FI FJI:FJ FLK:FK FRA:FR FRO:FO FSM:FM GAB:GA GBR:GB GEO:GE GHA:GH GIB:GI GIN:GN
  GLP:GP GMB:GM GNB:GW GNQ:GQ GRC:GR GRD:GD GRL:GL GTM:GT GUF:GF GUM:GU GUY:GY HKG:HK HMD:HM HND:HN HRV:HR HTI:HT
  HUN:HU IDN:ID IND:IN IOT:IO IRL:IE IRN:IR IRQ:IQ ISL:IS ITA:IT JAM:JM JOR:JO JPN:JP KAZ:KZ KEN:KE KGZ:KG KHM:KH
  KIR:KI KNA:KN KOR:KR KWT:KW LAO:LA LBN:LB LBR:LR LBY:LY LCA:LC LIE:LI LKA:LK LSO:LS LTU:LT LUX:LU LVA:LV MAC:MO
  MAR:MA MCO:MC MDG:MG MDV:MV MEX:MX MHL:MH MKD:MK MLI:ML MLT:MT MMR:MM MNG:MN MNP:MP MOZ:MZ MRT:MR MSR:MS MTQ:MQ
  MUS:MU MWI:MW MYS:MY MYT:YT NAM:NA NCL:NC NER:NE NFK:NF NGA:NG NIC:NI NIU:NU NLD:NL NOR:NO NPL:NP NRU:NR NZL:NZ
  OMN:OM PAK:PK PAN:PA PCN:PN PER:PE PHL:PH PLW:PW PNG:PG POL:PL PRI:PR PRK:KP PRT:PT PRY:PY PSE:PS PYF:PF QAT:QA
  REU:RE ROU:RO RUS:RU RWA:RW SAU:SA SDN:SD SEN:SN SGP:SG SGS:GS SHN:SH SJM:SJ SLB:SB SLE:SL SLV:SV SMR:SM SOM:SO
  SPM:PM STP:ST SUR:SR SVK:SK SVN:SI SWE:SE SWZ:SZ SYC:SC SYR:SY TCA:TC TCD:TD TGO:TG THA:TH TJK:TJ TKL:TK TKM:TM
  TLS:TL TON:TO TTO:TT TUN:TN TUR:TR TUV:TV TWN:TW TZA:TZ UGA:UG UKR:UA UMI:UM URY:UY USA:US UZB:UZ VAT:VA VCT:VC
  VEN:VE VGB:VG VIR:VI VNM:VN VUT:VU WLF:WF WSM:WS YEM:YE ZAF:ZA ZMB:ZM ZWE:ZW SSD:SS MNE:ME SRB:RS
`;

/**
 * `Intl.DisplayNames` accepts two-letter region codes and throws a RangeError for three-letter
 * ones, which is why each pair carries both.
 */
const names = {
  ar: new Intl.DisplayNames('ar', { type: 'region' }),
  en: new Intl.DisplayNames('en', { type: 'region' }),
};

/** Returns the ID of a nationality. `code` is a three-letter country code, for example "ARE". */
export const getNationalityId = (code: string) =>
  (codes as Record<string, string | null>)[code] ?? createStableId('qz_nationality', code);

/**
 * A fixed ID, since "Other" has no country code to derive one from.
 */
const otherNationality = '9859732a-4b98-eb11-a2cc-00155d006f1c';

/**
 * The trim matters: without it the leading line break would produce an empty pair with no region,
 * and `of` would throw. Sorting follows the English names, and "Other" is added after it so that
 * it stays last.
 */
export const nationalities: Option[] = [
  ...countries
    .trim()
    .split(/\s+/)
    .map((pair) => pair.split(':'))
    .map(([code, region]) => ({
      value: getNationalityId(code),
      label: t(names.ar.of(region) ?? code, names.en.of(region) ?? code),
    }))
    .sort((one, other) => one.label.en.localeCompare(other.label.en)),
  { value: otherNationality, label: t('أخرى', 'Other') },
];
