import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { CodeRequest } from '../code-request';

/** The sign-in with a code, first step: the user types their mobile number. */
@Component({
  selector: 'page-login',
  imports: [CodeRequest],
  template: '<code-request by="mobile_number" />',
  styles: 'code-request { display: contents }',
})
export class LoginPage {}

const LoginPageModule: Routes = [{ path: '', component: LoginPage }];

export default LoginPageModule;
