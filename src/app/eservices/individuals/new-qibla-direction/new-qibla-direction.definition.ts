/*
 * Builds the form for a qibla direction request, which serves two kinds of place through one list
 * of fields. The request type decides which part is visible: a mosque asks for the plot, the
 * people involved and the building documents, a facility for its own details. Until a type is
 * chosen, only the type and the location are visible.
 */
import { optionSet, records } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  count,
  files,
  FormDefinition,
  hiddenUnlessSelected,
  isPreview,
  longText,
  mobile,
  mustContainLetter,
  numberWithHyphen,
  picker,
  row,
  text,
} from '../../../forms/form-definition';

/**
 * Compared with requestType, so it has to equal the value that the Request Type option set uses
 * for a mosque. FACILITY follows the same rule.
 */
const MOSQUE = 266990000;
const FACILITY = 266990001;

/**
 * Holds nothing but a hide entry, so it can be spread into the options of a field or a whole row
 * without changing their other settings.
 */
const visibleForMosque = { hide: hiddenUnlessSelected('requestType', MOSQUE) };
const visibleForFacility = { hide: hiddenUnlessSelected('requestType', FACILITY) };

/**
 * The region is the one dependent field that both types share, so it lists both values itself
 * instead of using one of the two constants. The attachments need no hide option of their own,
 * because their row carries visibleForMosque and disappears as a whole for a facility.
 */
export const definition = (): FormDefinition => [
  row(
    [
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      text('location', 'forms.labels.location', mustContainLetter),
      picker('mosqueType', 'forms.labels.mosqueType', {
        from: optionSet('Mosque Type'),
        required: false,
        ...visibleForMosque,
      }),
      picker('facilityType', 'forms.labels.facilityType', { from: optionSet('Facility Type'), ...visibleForFacility }),
      numberWithHyphen('plotNumber', 'forms.labels.plotNumber', visibleForMosque),
      text('donor', 'forms.labels.mosqueDonor', { ...mustContainLetter, ...visibleForMosque }),
      mobile('donorMobileNumber', 'forms.labels.donorMobileNumber', visibleForMosque),
      text('consultant', 'forms.labels.consultant', { ...mustContainLetter, ...visibleForMosque }),
      mobile('consultantMobileNumber', 'forms.labels.consultantMobileNumber', visibleForMosque),
      text('contractor', 'forms.labels.contractor', { ...mustContainLetter, ...visibleForMosque }),
      mobile('contractorMobileNumber', 'forms.labels.contractorMobileNumber', visibleForMosque),
      picker('region', 'forms.labels.region', {
        from: records('qz_region'),
        hide: hiddenUnlessSelected('requestType', MOSQUE, FACILITY),
      }),
      text('title', 'forms.labels.title', { ...mustContainLetter, ...visibleForFacility }),
      text('majorMilestone', 'forms.labels.majorMilestone', {
        required: false,
        ...mustContainLetter,
        ...visibleForFacility,
      }),
      numberWithHyphen('locationNumber', 'forms.labels.locationNumber', { required: false, ...visibleForFacility }),
      count('sitesNumber', 'forms.labels.sitesNumber', { validators: [], ...visibleForFacility }),
      longText('notes', 'forms.labels.notes', { required: false, ...visibleForFacility }),
    ],
    { disabled: isPreview },
  ),
  row(
    [
      ...attachmentsHeader(),
      files('copyofthebuildingpermit', 'forms.labels.copyOfTheBuildingPermit'),
      files(
        'copyofthecontractconcludedbetweenthedonorandthecontractor',
        'forms.labels.copyOfTheContractConcludedBetweenTheDonorAndTheContractor',
        { submitOrder: 1 },
      ),
      files(
        'copyofthecontractconcludedbetweenthedonorandtheconsultant',
        'forms.labels.copyOfTheContractConcludedBetweenTheDonorAndTheConsultant',
      ),
    ],
    { ...visibleForMosque, disabled: isPreview },
  ),
];
