import { Route } from '@angular/router';

/** A modal gets its data from the page that opens it, so it can't open by its address. The tabs open instead. */
const toTabs = (path: string): Route => ({ path, redirectTo: '/tabs', pathMatch: 'full' });

export const AddVisitorPageModule = toTabs('add-visitor');
export const AttendeesSelectionComponentModule = toTabs('attendees-selection');
export const ChoosePersonPageModule = toTabs('choose-person');
export const EventModalPageModule = toTabs('event-modal');
export const FilterModalPageModule = toTabs('filter-modal');
export const GateReportsFilterPageModule = toTabs('gate-reports-filter');
export const OtpModalPageModule = toTabs('otp-modal');
export const StudentDocumentPreviewPageModule = toTabs('student-document-preview');

export const modalRoutes = [
  AddVisitorPageModule,
  AttendeesSelectionComponentModule,
  ChoosePersonPageModule,
  EventModalPageModule,
  FilterModalPageModule,
  GateReportsFilterPageModule,
  OtpModalPageModule,
  StudentDocumentPreviewPageModule,
];
