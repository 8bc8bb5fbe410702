#pragma once
// Window: student information forms on paper.
#include "forms/form_items.h"
#include "forms/form_values.h"

// For a page procedure: draws one copy on the current page. A blank one, without values, is for handwriting: it has the
// labels and lines of as many contacts as fit.
void drawStudentForm(const Form&, const FormValues*);
bool HasRoomForContacts(const Form&, const FormValues&);  // in the boxes of their blocks
