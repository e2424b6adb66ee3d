import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const LoginPageModule: Routes = [{ path: '', component: NotBuiltPage }];
