import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const OtpPageModule: Routes = [{ path: '', component: NotBuiltPage }];
