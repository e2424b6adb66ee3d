import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const DemoLoginEmailPageModule: Routes = [{ path: '', component: NotBuiltPage }];
