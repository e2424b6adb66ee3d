import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const MyProfilePageModule: Routes = [{ path: '', component: NotBuiltPage }];
