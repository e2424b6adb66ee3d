import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const SchoolsListPageModule: Routes = [{ path: '', component: NotBuiltPage }];
