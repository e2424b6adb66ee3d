import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const MyInstitutionPageModule: Routes = [{ path: '', component: NotBuiltPage }];
