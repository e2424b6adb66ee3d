import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const EventModalPageModule: Routes = [{ path: '', component: NotBuiltPage }];
