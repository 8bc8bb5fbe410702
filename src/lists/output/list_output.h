#pragma once
// Window: a student list on paper and as a text file.
#include "lists/output/list_page.h"
#include "platform/columns.h"

// Shows the list in the preview, where it can be printed or written to a file.
void GenerateList(const ListDefinition&, const ListChoices&, const ListRun&);

// Their results refer to the catalog and the run.
ListPage StudentListPage(const ListDefinition&, const ListChoices&, const ListRun&, const SchoolCalendar&);
void PrintList(const ListDefinition&, const ListRun&, const ListPage&);  // the page procedure
TableText ListTextOutput(const ListDefinition&, const FieldCatalogue&, const ListRun&);
