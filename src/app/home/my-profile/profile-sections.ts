import { AdditionalDetail } from '../../core/models/records';
import { Person } from '../own-profile';

export interface ProfileRow {
  /** The text key of the label. */
  label?: string;
  /** The school's own label, which has no text key. */
  name?: string;
  value: string;
  /** What a tap on the value does. */
  action?: 'call' | 'mail';
  /** The row offers this file instead of the value. */
  file?: AdditionalDetail;
}

export interface ProfileSection {
  title: string;
  rows: ProfileRow[];
}

/** The label and its field. The values of more fields follow on the same line. */
type Line = [text: string, field: string, ...moreFields: string[]];

const GENERAL: Line[] = [
  ['department', 'employeeDepartmentName'],
  ['category', 'employeeCategoryName'],
  ['position', 'employeePositionName'],
  ['id', 'employeeNumber'],
  ['joining_date', 'joiningDate'],
  ['job_title', 'jobTitle'],
  ['grade', 'employeeGradeName'],
  ['admission_number', 'admissionNo'],
  ['roll_number', 'studentRollNo'],
  ['class', 'batchCourseName'],
  ['batch', 'batchName'],
  ['admission_date', 'admissionDate'],
  ['biometric_info', 'biometricInfo'],
  ['qualification', 'qualification'],
  ['manager', 'reportingManager'],
  ['guardian_name', 'guardianName'],
];
const PERSONAL: Line[] = [
  ['gender', 'gender'],
  ['date_of_birth', 'dateOfBirth'],
  ['blood_group', 'bloodGroup'],
  ['birth_place', 'birthPlace'],
  ['nationality', 'nationalityName'],
  ['religion', 'religion'],
  ['language', 'language'],
  ['marital_status', 'maritalStatus'],
  ['father_name', 'fatherName'],
  ['mother_name', 'motherName'],
];
const ADDRESS: Line[] = [
  ['home', 'addressLine1', 'addressLine2'],
  ['home', 'homeAddressLine1', 'homeAddressLine2'],
  ['city', 'homeCity'],
  ['city', 'city'],
  ['state', 'homeState'],
  ['state', 'state'],
  ['country', 'homeCountryName'],
  ['pin', 'homePinCode'],
  ['pin', 'pinCode'],
  ['office', 'officeAddressLine1', 'officeAddressLine2'],
  ['office_city', 'officeCity'],
  ['office_state', 'officeState'],
  ['office_country', 'officeCountryName'],
  ['office_pin', 'officePinCode'],
];
const PHONES: Line[] = [
  ['phone', 'phone1'],
  ['phone_2', 'phone2'],
  ['guardian_mobile', 'guardianMobilePhone'],
  ['office_phone', 'officePhone1'],
  ['office_phone_2', 'officePhone2'],
  ['mobile', 'mobilePhone'],
  ['home_phone', 'homePhone'],
];

/** The sections of a profile page. Fields without a value have no row. */
export function profileSections(person: Person): ProfileSection[] {
  const fields = person as Record<string, string | undefined>;
  const rows = (lines: Line[], action?: ProfileRow['action']): ProfileRow[] =>
    lines
      .filter(([, first]) => fields[first])
      .map(([text, ...names]) => ({
        label: `my_profile.${text}`,
        value: names.flatMap((name) => fields[name] || []).join(' '),
        action,
      }));
  const details = (person.additionalDetails ?? []).map((detail): ProfileRow => ({
    name: detail.name,
    value: detail.info ?? '',
    file: detail.photo_url && detail.photo_file_name ? detail : undefined,
  }));

  return [
    { title: 'my_profile.general_details', rows: rows(GENERAL) },
    { title: 'my_profile.personal_details', rows: rows(PERSONAL) },
    ...(details.length ? [{ title: 'my_profile.additional_details', rows: details }] : []),
    { title: 'my_profile.address', rows: rows(ADDRESS) },
    {
      title: 'my_profile.contact',
      rows: [
        ...rows(PHONES, 'call'),
        ...rows([['email', 'email']], 'mail'),
        ...rows([['fax', 'fax']]),
      ],
    },
  ];
}
