#pragma once
// What the user chooses for an import, and what each type of file offers.
#include <cstdint>
#include <vector>

#include "testscores/dsr_record.h"

namespace testscores {
// In the order of TestImportFormat.
enum class TestImportType { Act = 1, Dibels, Explore, IowaAssessments, Ited, Itbs, MnDsr, Nwea, Plan, Sat, SatSubject };
enum class ImportIDKind { StudentNumber = 1, IdNumber, SocialSecurityNumber, StateId };

struct TestImportContext {
  TestImportType type = TestImportType::Act;
  ImportIDKind idKind = ImportIDKind::StudentNumber;
  bool matchFirstName = true, matchLastName = true, matchBirthDate = true, matchStudentID = false;
  ImportOptions options{};      // indexed like the type's scoreTypes
  Seconds1904 testingDate = 0;  // these two for DIBELS Next, whose files have no date
  int testingYear = 0;
  bool operator==(const TestImportContext&) const = default;
};

enum class BirthDateInFile { None, MonthAndYear, Whole, ShortYear };

struct ImportTypeEntry {
  const char* name;
  ImportIDKind idKind;                // proposed
  std::vector<ImportIDKind> idKinds;  // offered
  std::vector<const char*> scoreTypes;
  BirthDateInFile birthDate = BirthDateInFile::None;
  std::vector<const char*> requested = {};  // how the summary names each option
};
const ImportTypeEntry& EntryOf(TestImportType);
bool IsOfIowaTests(TestImportType);  // Iowa Assessments, ITED, ITBS
}  // namespace testscores
