// Lists of the whole district, and one of the high school with its sections, from Print to the preview.
#include "bench.h"
#include "high_school.h"
#include "lists/labels/custom_labels.h"
#include "lists/labels/mailing_labels.h"
#include "lists/output/list_output.h"
#include "sql/names.h"
#include "students/runs/student_selection.h"
#include "user.h"
#include "whole_district.h"

namespace {
void preview(const std::vector<const char*>& columns, const std::vector<const char*>& sortKeys) {
  static const ListChoices choices = ListChoices::load().value();
  ListDefinition list = ListDefinition::standard();
  list.sortKeys.clear();
  for (const char* name : columns) list.printFields.push_back(choices.fields.find(name)->id);
  for (const char* name : sortKeys) list.sortKeys.push_back({choices.fields.find(name)->id});
  const BenchUser clerk(closePreview);
  GenerateList(list, choices, ListRun::make(list, choices).value());
}

void tenColumns() {
  const WholeDistrict open;
  preview({"Student ID", "Name", "Grade", "Birth Date", "Advisor #", "Spec Ed", "Lunch Status", "Username",
           "Prim Cont Name", "Prim Phone1"},
          {"Grade", "Name"});
}

void contactsAndSections() { preview({"Name", "Prim Cont Name", "Course Section"}, {"Course Section", "Name"}); }

void customLabels() {
  const WholeDistrict open;
  const ListChoices choices{BuildLabelFieldList()};
  CustomLabelDefinition label{.sortKeys = {{{FieldId::Grade}, {FieldId::Name}}}};
  for (int line = 1; const char* name : {"Name", "Advisor #", "Prim Cont Name", "Prim Address", "Prim C S Z"})
    label.items.push_back({choices.fields.find(name)->id, line++});
  const ListRun run = ListRun::make(ListOfLabels(label), choices).value();
  PrintJob_LayOut([&] { DrawLabelPages(label, choices.fields, run, SheetLabels, 1); });
}

void mailingLabels() {
  const WholeDistrict open;
  const StudentRun run = StudentRun::load(Rows::Contacts).value();
  const MailingLabelOptions options{.print = MailingLabelOptions::BothNames, .sortByZip = true};
  const auto labels = MailingLabelsOf(run, SelectStudents({.by = PickBy::All}), options);
  PrintJob_LayOut([&] { DrawMailingLabels(labels, options, 1); });
}

void addCases(std::vector<BenchCase>& cases) {
  using namespace names;
  cases.push_back({"labels: custom, of everybody", customLabels, [] {
                     bareTables({&Students, &StuContactRef, &StuContactRefOther, &Contacts});
                   }});
  cases.push_back({"labels: mailing, of everybody", mailingLabels, [] {
                     bareTables({&StuContactRef, &StuContactRefOther, &Contacts});
                   }});
  cases.push_back({"student lists: ten columns, sorted", tenColumns, [] {
                     bareTables({&Students, &StuContactRef, &StuContactRefOther, &Contacts, &StudentLunch});
                   }});
  cases.push_back(
      {"student lists: a row for each contact and section", inHighSchool<contactsAndSections>, [] {
         bareTables({&Students, &StuContactRef, &StuContactRefOther, &Contacts, &ScheduleGrades, &ScheduleGradesOther});
       }});
}
}  // namespace

const BenchCases announced{addCases};
