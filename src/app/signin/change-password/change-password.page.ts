import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const ChangePasswordPageModule: Routes = [{ path: '', component: NotBuiltPage }];
