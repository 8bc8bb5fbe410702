#include "staff/teachers/teacher_prints.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/rights.h"
#include "staff/numbered_names.h"
#include "staff/teachers_rooms.h"

namespace staff {
namespace {
using Columns = std::vector<ListColumn<int>>;  // a row is the number of a teacher or a room
using Cell = std::function<std::string(const int&)>;

struct Cells {
  explicit Cells(const TeacherRoomTables& of) : tables(of) {}

  const TeacherRoomTables& tables;
  const Cell number = [](int n) { return std::to_string(n); };
  const Cell name = [this](int n) { return tables.TeacherNames[n].str(); };
  const Cell room = [this](int n) { return tables.RoomNames[n].str(); };
  const Cell site = [this](int n) { return Fmt("%03d", tables.RoomSites[n]); };
  const Cell userName = [this](int n) { return tables.TeacherLogins[n].Username.str(); };
  const Cell password = [this](int n) { return tables.TeacherLogins[n].Password.str(); };
  const Cell email = [this](int n) { return tables.TeacherEmails[n].str(); };
  const Cell active = [this](int n) { return tables.TeacherDemographics[n].isInactive() ? "I" : "A"; };
  const Cell lastName = [this](int n) { return tables.TeacherDemographics[n].LastName.str(); };
  const Cell formerName = [this](int n) { return tables.TeacherFormerLastNames[n].str(); };
  const Cell firstName = [this](int n) { return tables.TeacherDemographics[n].FirstName.str(); };
  const Cell fileFolder = [this](int n) { return tables.TeacherDemographics[n].FileFolder.str(); };
  const Cell teacherId = [this](int n) { return std::to_string(tables.TeacherDemographics[n].TeacherID); };
};

Columns permitted(Columns columns) {
  if (!MayShowPasswords())
    std::erase_if(columns, [](const auto& column) { return column.title.find("Password") != std::string::npos; });
  return columns;
}

bool writeFile(const Columns& columns, std::string_view name) {
  const PrivateFiles privately(
      std::ranges::any_of(columns, [](const auto& column) { return column.title.ends_with("Password"); }));
  return WriteTextFile(permitted(columns), AllSlots(), name, "\r\n", IoErrorCreatingTextFile);
}

bool writeNamesAndRooms(const Cells& cell) {
  if (!writeFile({{"Teacher Num", 0, {}, cell.number}, {"Teacher Name", 0, {}, cell.name}}, "Teacher List"))
    return false;
  const std::optional<fs::path> path = AskOutputFile("Room List", "Save Text file as:");
  FileWriter rooms(Join::Tab);
  rooms.add({"Room Num", "Room Name"});  // the site has no heading
  for (const int n : AllSlots()) rooms.add({cell.number(n), cell.room(n), cell.site(n)});
  return path && rooms.save(*path, IoErrorCreatingTextFile);
}

bool writePasswords(const Cells& cell) {
  return writeFile({{"Teacher Num", 0, {}, cell.number},
                    {"Teacher Name", 0, {}, cell.name},
                    {"Teacher UserName", 0, {}, cell.userName},
                    {"Teacher Password", 0, {}, cell.password},
                    {"Teacher email", 0, {}, cell.email}},
                   "Teacher Password List");
}

bool writeDemographicData(const Cells& cell) {
  return writeFile({{"QEL Teacher Number", 0, {}, cell.number},
                    {"Active", 0, {}, cell.active},
                    {"Last Name", 0, {}, cell.lastName},
                    {"Former Last Name", 0, {}, cell.formerName},
                    {"First Name", 0, {}, cell.firstName},
                    {"Display Name", 0, {}, cell.name},
                    {"UserName", 0, {}, cell.userName},
                    {"Password", 0, {}, cell.password},
                    {"File Folder Number", 0, {}, cell.fileFolder},
                    {"TeacherID", 0, {}, cell.teacherId},
                    {"Teacher email", 0, {}, cell.email}},
                   "Teacher Demographic Data");
}

std::function<void()> exporting(bool (*write)(const Cells&), const Cells& cell, const char* success) {
  return [write, &cell, success] {
    if (write(cell)) WarningBox(success);
  };
}
}  // namespace

void PrintNamesAndRooms(const TeacherRoomTables& tables) {
  constexpr int rows = Slots / 2;
  const Cells cell(tables);
  Columns columns;
  for (const auto& [group, name] : {std::pair("Teachers", cell.name), std::pair("Rooms", cell.room)})
    for (const int first : {0, rows}) {
      columns.push_back({"", 4, Align::Right, [first](int row) { return Fmt("%d -", first + row); }, group});
      columns.push_back({"", 20, Align::Left, [first, text = name](int row) { return text(first + row); }, group});
    }
  TableReport<int> report(columns, {.name = "Teachers and Rooms",
                                    .textFile = exporting(writeNamesAndRooms, cell,
                                                          "The Teachers and Rooms files were successfully exported.")});
  report.add(AllSlots(rows));
  report.print();
}

void PrintPasswords(const TeacherRoomTables& tables) {
  const Cells cell(tables);
  TableReport<int> report(
      permitted({{"", 4, Align::Right, [](int n) { return Fmt("%d -", n); }},
                 {"Display Name", 20, Align::Left, cell.name},
                 {"Username", 20, Align::Left, cell.userName},
                 {"Password", 11, Align::Left, cell.password},
                 {"Email", 40, Align::Left, cell.email}}),
      {.name = "Teachers",
       .textFile = exporting(writePasswords, cell, "The Teacher and Password file was successfully exported.")});
  report.add(AllSlots());
  report.print();
}

void PrintDemographicData(const TeacherRoomTables& tables) {
  const Cells cell(tables);
  const Columns columns = permitted({{"Tch#\n ", 4, Align::Right, cell.number},
                                     {"Act\n ", 3, Align::Right, cell.active},
                                     {"Last Name\nFile Folder", 17, Align::Left, cell.lastName},
                                     {"Former Last Name\nTeacher ID", 17, Align::Left, cell.formerName},
                                     {"First Name\nEmail", 15, Align::Left, cell.firstName},
                                     {"Display Name\n ", 16, Align::Left, cell.name},
                                     {"Username\n ", 14, Align::Left, cell.userName},
                                     {"Password\n ", 9, Align::Left, cell.password}});
  TableReport<int> report(columns,
                          {.name = "Teacher Demographic Data",
                           .textFile = exporting(writeDemographicData, cell,
                                                 "The Teacher Demographic Data file was successfully exported.")});
  for (const int n : AllSlots())
    report.together([&] {
      report.add(n);
      report.addCells({{}, {}, {cell.fileFolder(n)}, {cell.teacherId(n)}, {cell.email(n), Plain, 3}});
    });
  report.print();
}
}  // namespace staff

bool ExportTeachersAndRoomsFiles() {
  return LoadAllTeachersAndRooms() && staff::writeNamesAndRooms(staff::Cells(*CurrentAdminInfo));
}
