#pragma once
// Window: the type of a result file, the scores to take from it, and how to match its records with students.
#include "testscores/import/import_choices.h"

namespace testscores {
bool ImportTestScoresDialog(TestImportContext&);  // false: canceled
}
