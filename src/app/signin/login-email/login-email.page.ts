import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const LoginEmailPageModule: Routes = [{ path: '', component: NotBuiltPage }];
