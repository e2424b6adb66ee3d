import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const LoginConfirmationPageModule: Routes = [{ path: '', component: NotBuiltPage }];
