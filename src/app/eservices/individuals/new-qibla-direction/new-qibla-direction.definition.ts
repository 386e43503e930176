import { optionSet, records } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  count,
  Definition,
  digits,
  FieldOptions,
  files,
  inPreview,
  letters,
  longText,
  mobile,
  picker,
  row,
  text,
  unless,
} from '../../../forms/definition';

const MOSQUE = 266990000;
const FACILITY = 266990001;

const place: FieldOptions = { validators: ['arabicNumebrsValidations', 'checkIfNumberIsNegative'] };
const ofMosque = { hide: unless('requestType', MOSQUE) };
const ofFacility = { hide: unless('requestType', FACILITY) };

export const definition = (): Definition => [
  row(
    [
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      text('location', 'forms.labels.location', letters),
      picker('mosqueType', 'forms.labels.mosqueType', { from: optionSet('Mosque Type'), required: false, ...ofMosque }),
      picker('facilityType', 'forms.labels.facilityType', { from: optionSet('Facility Type'), ...ofFacility }),
      digits('plotNumber', 'forms.labels.plotNumber', { ...place, ...ofMosque }),
      text('donor', 'forms.labels.mosqueDonor', { ...letters, ...ofMosque }),
      mobile('donorMobileNumber', 'forms.labels.donorMobileNumber', ofMosque),
      text('consultant', 'forms.labels.consultant', { ...letters, ...ofMosque }),
      mobile('consultantMobileNumber', 'forms.labels.consultantMobileNumber', ofMosque),
      text('contractor', 'forms.labels.contractor', { ...letters, ...ofMosque }),
      mobile('contractorMobileNumber', 'forms.labels.contractorMobileNumber', ofMosque),
      picker('region', 'forms.labels.region', {
        from: records('qz_region'),
        hide: unless('requestType', MOSQUE, FACILITY),
      }),
      text('title', 'forms.labels.title', { ...letters, ...ofFacility }),
      text('majorMilestone', 'forms.labels.majorMilestone', { required: false, ...letters, ...ofFacility }),
      digits('locationNumber', 'forms.labels.locationNumber', { ...place, required: false, ...ofFacility }),
      count('sitesNumber', 'forms.labels.sitesNumber', { validators: [], ...ofFacility }),
      longText('notes', 'forms.labels.notes', { required: false, ...ofFacility }),
    ],
    { disabled: inPreview },
  ),
  row(
    [
      ...aboveFiles(),
      files('copyofthebuildingpermit', 'forms.labels.copyOfTheBuildingPermit'),
      files(
        'copyofthecontractconcludedbetweenthedonorandthecontractor',
        'forms.labels.copyOfTheContractConcludedBetweenTheDonorAndTheContractor',
        { place: 1 },
      ),
      files(
        'copyofthecontractconcludedbetweenthedonorandtheconsultant',
        'forms.labels.copyOfTheContractConcludedBetweenTheDonorAndTheConsultant',
      ),
    ],
    { ...ofMosque, disabled: inPreview },
  ),
];
