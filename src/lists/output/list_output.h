#pragma once
// Window: a student list on paper and as a text file.
#include "lists/output/list_page.h"
#include "platform/columns.h"

// Shows the list in the preview, from which it is printed or written.
void GenerateList(const ListDefinition&, const ListChoices&, const ListRun&);

// These refer to the catalogue and the run.
ListPage StudentListPage(const ListDefinition&, const ListChoices&, const ListRun&, const SchoolCalendar&);
void PrintList(const ListDefinition&, const ListRun&, const ListPage&);  // the page procedure
TableText ListTextOutput(const ListDefinition&, const FieldCatalogue&, const ListRun&);
