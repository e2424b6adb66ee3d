import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const LumoraSolutionsPageModule: Routes = [{ path: '', component: NotBuiltPage }];
