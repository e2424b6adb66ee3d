import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const SchoolLoginPageModule: Routes = [{ path: '', component: NotBuiltPage }];
