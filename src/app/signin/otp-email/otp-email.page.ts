import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { CodeRequest } from '../code-request';

/** The sign-in with a code, first step: the user types their e-mail address. */
@Component({
  selector: 'page-otp-email',
  imports: [CodeRequest],
  template: '<code-request by="email" />',
  styles: 'code-request { display: contents }',
})
export class OtpEmailPage {}

const OtpEmailPageModule: Routes = [{ path: '', component: OtpEmailPage }];

export default OtpEmailPageModule;
