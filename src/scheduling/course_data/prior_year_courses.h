#pragma once
// Window: Import Course Data from Prior Year: Minnesota's fields that are still empty are filled from last year's
// course of the same number and name.
void ImportCourseDataPriorYear();
