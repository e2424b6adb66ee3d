import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const OtpEmailPageModule: Routes = [{ path: '', component: NotBuiltPage }];
