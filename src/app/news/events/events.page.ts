import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const EventsPageModule: Routes = [{ path: '', component: NotBuiltPage }];
