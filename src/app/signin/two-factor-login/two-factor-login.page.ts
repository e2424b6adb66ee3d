import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const TwoFactorLoginPagePageModule: Routes = [{ path: '', component: NotBuiltPage }];
