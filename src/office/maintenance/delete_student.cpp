#include "office/maintenance/delete_student.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/record_holder.h"
#include "session/rights.h"
#include "session/session.h"
#include "sql/lock_holder.h"
#include "sql/queries.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_Sims.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "students/named_students.h"
#include "students/records/attendance_record.h"
#include "students/records/student_change.h"
#include "students/records/student_records.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace {
constexpr const char* notDeleted = "An error occurred deleting the student's records.  Nothing was deleted.";

const char* stateFiles() {
  return StateSelector == Minnesota ? "MARSS" : StateSelector == SouthDakota ? "SDSIMS" : nullptr;
}

// Each step returns whether the next may follow. The user is told why not after the locks are released.
class Deletion {
 public:
  explicit Deletion(int recordNumber)
      : recordNumber_(recordNumber), student_(MemoryList[static_cast<std::size_t>(recordNumber)]) {}

  bool run() {
    if (!isLeftAlone()) return false;
    StudentChange deleting(errors_, recordNumber_);
    if (!lock() || !lunchAccountMayGo() || !removeRows() || !keepReferenceNumber()) return false;
    if (!done(SqlSave_Students(errors_, {}, recordNumber_))) return false;
    MemList_Put(recordNumber_, {});
    return deleting.keep() || fail(notDeleted);
  }

  const std::string& whyNot() const { return message_; }

 private:
  bool refuse(std::string message) {
    message_ = std::move(message);
    return false;
  }
  bool fail(const std::string& message) { return refuse(message + "\n\n" + errors_.message); }
  // Many of these tables exist only once the district uses them.
  bool done(Rc rc, const char* failure = notDeleted) {
    return SqlSucceeded(rc) || SqlStateToErrorCode(errors_) == SqlCode::NoSuchTable || fail(failure);
  }
  bool locked(Rc rc, const std::string& what, const TableName& table = names::Students) {
    if (SqlSucceeded(rc) || SqlStateToErrorCode(errors_) != SqlCode::Held) return done(rc);
    return refuseHeld(what, table);
  }
  bool refuseHeld(const std::string& what, const TableName& table) {
    return refuse("Student's " + what + " is busy or locked. Cannot delete student now.\n\n" +
                  HeldText(HeldStudent(table, recordNumber_)) + ".");
  }

  bool isLeftAlone() {  // a user who is typing in a record has no rows locked yet
    for (const TableName* table :
         {&names::Students, &names::ScheduleGrades, &names::Attendance, &names::PeriodAttendance})
      if (!HolderOf(*table, recordNumber_).empty()) return refuseHeld("record", *table);
    return true;
  }

  bool lock() {
    const std::uint32_t student = student_.StuRefNum;
    StudentSummaryRecord stored;
    if (!locked(SqlLockRow_StudentLunch(errors_, student), "lunch record", names::StudentLunch)) return false;
    if (!locked(SqlFetchOneStudent_Students(errors_, stored, recordNumber_, true), "record")) return false;
    if (stored.StuRefNum != student) return refuse("Another user has deleted this student.");
    if (!SqlSucceeded(RefuseGoneStudent(errors_, student))) return refuse(errors_.message);
    student_ = stored;
    if (BuildingIndexOfNumber(stored.DbBuildingNumber) < 0)
      return refuse(
          "This student is not in a valid building number.  Please change the building number before deleting.");

    AttendanceRec attendance;
    std::vector<MarssStatusLine> lines;
    std::optional<SimsRow> status;
    if (!locked(SqlLockStudent_ScheduleGrades(errors_, student), "schedule", names::ScheduleGrades)) return false;
    if (!locked(SqlFetchOneStudentAttendance(errors_, attendance, 1, student), "attendance record", names::Attendance))
      return false;
    if (StateSelector == Minnesota)
      return locked(SqlFetchByStuRefNum_Marss(errors_, lines, student, true), "MARSS record");
    return StateSelector != SouthDakota ||
           locked(SqlFetchByStuRefNum_Sims(errors_, status, student, true), "SDSIMS record");
  }

  bool lunchAccountMayGo() {
    constexpr const char* unreadable = "There was a problem accessing some student data in the STU_LUNCH file.";
    std::int32_t transactions = 0;
    StudentLunchRecord account;
    if (!done(SqlCountStudentTrans_StudentLunchTrans(errors_, transactions, student_.StuRefNum), unreadable))
      return false;
    if (transactions > 0)
      return refuse(
          "This student has lunch transactions which cannot be deleted.  You may make this student inactive on the "
          "Edit Student Data screen.");
    if (!done(SqlFetchOne_StudentLunch(errors_, account, student_.StuRefNum, false), unreadable)) return false;
    return account.Balance == 0 ||
           refuse(
               "This student has a balance in their lunch account.  You must deal with their account balance first if "
               "you wish to delete this student.  Otherwise, you may make this student inactive on the Edit Student "
               "Data screen.");
  }

  bool removeRows() {
    using namespace names;
    // The point of sale adds rows without waiting for locks: delete only those that are marked as deleted.
    const std::string struckOut =
        "DELETE FROM " + SqlName(StudentLunchTransactions) + " WHERE StuRefNum=? AND IsBeenDeleted<>0";
    if (!done(SqlExecDefault(errors_, struckOut, std::array{Arg(student_.StuRefNum)}))) return false;

    std::vector<const TableName*> tables = {&ScheduleGrades,  &ScheduleGradesOther, &Attendance, &AttCodes,
                                            &AttLastLocation, &PeriodAttendance,    &Discipline, &StudentLunch};
    if (stateFiles()) tables.insert(tables.end(), {&Marss, &Sims});
    for (const TableName* table : tables) {
      const std::string name = table->made(CurrentSchoolYear, student_.DbBuildingNumber);
      if (!done(SqlDeleteByKey(errors_, {name, "StuRefNum", student_.StuRefNum}))) return false;
    }
    return lunchAccountMayGo();
  }

  // New students never get a number that has personal data, and so never inherit what this one leaves.
  bool keepReferenceNumber() {
    bool exists = false;
    StudentContactRef personal;
    if (!done(SqlKeyExists(errors_, {names::StuContactRefOther, "StuRefNum", student_.StuRefNum}, exists)))
      return false;
    if (exists || student_.StuRefNum == 0) return true;
    if (!done(SqlFetchStudent_StuContactRef(errors_, personal, student_.StuRefNum, exists, false))) return false;
    personal.StuRefNum = student_.StuRefNum;
    return done(SqlSave_StudentContactRef(errors_, personal));
  }

  const int recordNumber_;
  StudentSummaryRecord student_;
  SqlErrorList errors_;
  std::string message_;
};

int chooseStudent() {
  constexpr ItemId find = 1101, list = 2601;
  const DlgScope dialog(131);
  CellList students = StudentPicker_FillAllGrades(list, find);
  List_SetNone(students, "No students");
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, StudentPicker_Selected(students));
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return 0;
    if (hit == OK) return StudentPicker_Selected(students);
    if (hit == list) DlgItem_SetTextNoFocus(find, "");
    StudentPicker_TypeAhead(students, find, hit);
  }
}
}  // namespace

bool DeleteStudentRun(int recordNumber) {
  Deletion deletion(recordNumber);
  if (deletion.run()) return true;
  WarningBox(deletion.whyNot());
  return false;
}

void DeleteStudentCommand() {
  if (stateFiles() && !StateDataWritableFlag)
    return WarningBox(
        Fmt("You don't have updating privileges for the %s data files.  Unable to delete students.", stateFiles()));
  const int student = chooseStudent();
  if (!student) return;
  const StudentSummaryRecord& chosen = MemoryList[static_cast<std::size_t>(student)];
  const std::string name = FormatStudentName_LastFirstM(chosen) + Fmt(" (#%d)", chosen.StudentID);
  if (Alert_Warning(Alert::Delete, {name}) == Answer::Yes) DeleteStudentRun(student);
}
