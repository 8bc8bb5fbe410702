#include "scheduling/student_forms/schedule_form.h"

#include <algorithm>

#include "platform/print.h"
#include "scheduling/study_halls.h"
#include "session/admin_info.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/student_pictures.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
// The district that shows a counselor keeps that teacher's number as the state ID.
std::string stateIDItem(const StudentSummaryRecord& student) {
  if (District_ShowsCounselor()) {
    const auto& names = CurrentAdminInfo->TeacherNames;
    const int teacher = Num_FromText(student.GeneralStateID);
    return teacher >= 0 && teacher < std::ssize(names) ? "Counselor - " + names[teacher].str() : "Counselor - ??";
  }
  if (StateSelector == Minnesota) return "MARSS - " + student.MarssAlternateID.str();
  return StateSelector == SouthDakota ? "SD SIMS - " + student.GeneralStateID.str() : "";
}

std::string courseNameOf(const SchedulePrintLine& line) {
  if (line.Course == StudyHallCourse) return District_StudyHallLabel();
  const std::string name = allCourses[line.Course].CourseName.str();
  return District_HidesStarOfCourse() && name.starts_with('*') ? name.substr(1) : name;
}

class FormDrawing {
 public:
  FormDrawing(const ScheduleForm& form, const FormStudent& student, const ContactRecord& contact, FormPlace place)
      : form_(form), student_(student.summary), schedule_(student.schedule), contact_(contact), place_(place) {}

  void draw() const {
    ReportLine_Down();
    drawNameLine();
    if (student_.Grade > LastGrade) {
      ReportLine_Down();
      put(0, "This student record is not in the range Grade 0 - 12.");
      return;
    }
    drawParticulars();
    if (form_.withPhoto) drawPhoto();
    drawLines();
    if (form_.withAddress) drawAddress();
  }

 private:
  static int chars(double count) { return static_cast<int>(count * PrintJob.charWidth); }
  void put(int x, std::string_view text, Align align = Align::Left) const {
    if (!text.empty()) ReportText_At(place_.left + x, align, text);
  }
  void putWithin(int x, int end, std::string_view text) const { put(x, Text_TruncateToWidth(end - x, text)); }

  void drawNameLine() const {
    std::string header = Fmt("%-27s %-25s %d-%d", DistrictNameText.c_str(), BuildingNameText.c_str(), CurrentSchoolYear,
                             CurrentSchoolYear + 1);
    if (District_ShowsStudentNumberInHeader()) header += Fmt("  #%d", student_.StudentID);
    put(0, Text_TruncateToWidth(phoneEnd_ - chars(5), header, true));
    put(phoneEnd_, "Gr " + GradeLevelText(student_), Align::Right);
    Text_SetFace(Bold);
    putWithin(contactX_, right_, FormatStudentName_LastFirst(student_));
    Text_SetFace(Plain);
    ReportLine_Down();
  }

  void drawParticulars() const {
    put(0, TermNames[form_.term]);
    if (student_.Homeroom)
      put(chars(12), Fmt("%s - %s", District_UsesHomeroomLabel() ? "HR " : "Adv", AdvisorText(student_).c_str()));
    if (student_.BusNumber)
      put(std::min(chars(42), lockerX_ - chars(9)),
          Fmt("%s - %d", District_ShowsBusAsHomeroom() ? "HR " : "Bus", student_.BusNumber));
    put(lockerX_, lockerItem(student_));
    put(lockerX_ + chars(14), Str_Trim({&student_.Gender, student_.Gender ? 1u : 0u}));
    put(phoneEnd_, BirthDateText(student_), Align::Right);
    putWithin(contactX_, right_, FormatContactName(contact_));
    ReportLine_Down();

    put(0, shortDateToday());
    put(chars(19), stateIDItem(student_));
    if (District_ShowsLockerCombination()) put(lockerX_, combinationItem(student_));
    put(phoneEnd_, homePhoneItem(contact_), Align::Right);
    putWithin(contactX_, right_, contact_.Address);
    ReportLine_Down();

    putWithin(contactX_, right_, Str_Trim(FormatCityStateZip(contact_)));
    drawHeadings();
    ReportLine_Down();
  }

  void drawHeadings() const {
    put(chars(7), "Period", Align::Right);
    put(chars(8), "Course");
    put(chars(28), "No.", Align::Right);
    put(chars(29), "Term");
    put(std::min(chars(36), teacherX_ - chars(5)), "Days");  // wider than the column of a single day
    put(teacherX_, "Teacher");
    put(roomX_, "Room");
    drawRule(PrintJob.lineY + PrintJob.lineHeight);
  }

  void drawPhoto() const {
    const int left = place_.left + contactX_, top = PrintJob.lineY + PrintJob.lineHeight * 7 / 10;
    DrawStudentPicture(student_, {left, top, left + chars(10), top + 6 * PrintJob.lineHeight});
  }

  void drawLines() const {
    std::vector<SchedulePrintLine> lines = classLines(schedule_, form_.term);
    if (District_ShowsStudyHalls())
      std::ranges::move(studyLines(schedule_, student_.Grade, form_.term), back_inserter(lines));
    std::ranges::stable_sort(lines, ScheduleLineBefore);
    for (std::size_t n = 0; n < lines.size() && PrintJob.lineY + PrintJob.lineHeight <= place_.bottom; ++n) {
      drawLine(lines[n]);
      ReportLine_Down();
      if (n + 1 < lines.size() && ScheduleTermGroupDiffers(lines[n].Term, lines[n + 1].Term)) drawGroupRule();
    }
  }

  void drawLine(const SchedulePrintLine& line) const {
    const bool study = line.Course == StudyHallCourse;
    put(chars(7), std::to_string(line.Period), Align::Right);
    putWithin(chars(8), study ? chars(28) : chars(24.5), courseNameOf(line));
    if (!study) put(chars(28), std::to_string(line.Course), Align::Right);
    put(chars(29), line.TermText);
    if (study) return putWithin(chars(36), form_.withPhoto ? contactX_ : right_, line.StudyRooms);
    const std::string days = cycleDaysText(GetSectionDaysMet(line.Course, line.Section));
    for (std::size_t day = 0; day < days.size(); ++day)
      if (days[day] != ' ') put(chars(36 + 1.2 * day), days.substr(day, 1));
    put(teacherX_, GetSectionTeacherName(line.Course, line.Section));
    put(roomX_, GetSectionRoomName(line.Course, line.Section));
  }

  void drawRule(int y) const {
    const int end = std::min(roomX_ + chars(20), right_);
    Pen_SetWidth(inches(0.007));
    Pen_Move(place_.left + chars(1), y);
    Pen_Line(place_.left + (form_.withPhoto ? std::min(end, contactX_ - chars(1)) : end), y);
  }

  void drawGroupRule() const {
    ReportLine_Down(0.25);
    drawRule(PrintJob.lineY);
    ReportLine_Down(0.25);
  }

  void drawAddress() const {
    const Rect& paper = PrintJob.pageRect;
    const int top = paper.top + inches(10.05) - PrintJob.lineHeight * 7 / 10;
    if (PrintJob.lineY <= top) {
      PrintJob.lineY = top;
      for (const std::string& line :
           {FormatContactName(contact_), contact_.Address.str(), FormatCityStateZip(contact_)}) {
        ReportText_At(paper.left + inches(1.25), Align::Left, line);
        ReportLine_Down();
      }
    }
    const int fold = paper.top + inches(7.37);
    Pen_Move(PrintJob.pageWidth, fold);
    Pen_Line(PrintJob.pageWidth - chars(2), fold);
  }

  const ScheduleForm& form_;
  const StudentSummaryRecord& student_;
  const StuSchedGradesRec& schedule_;
  const ContactRecord& contact_;
  const FormPlace place_;
  // From the form's left edge.
  const int lockerX_ = (PrintJob.pageRect.left + inches(8.5)) / 2 - chars(7);
  const int phoneEnd_ = lockerX_ + chars(28), contactX_ = phoneEnd_ + chars(2);
  const int teacherX_ = chars(38 + 1.2 * CycleDayCount), roomX_ = teacherX_ + chars(18);
  const int right_ = PrintJob.pageWidth - place_.left;
};
}  // namespace

void drawScheduleForm(const ScheduleForm& form, const FormStudent& student, const ContactRecord& contact,
                      FormPlace place) {
  FormDrawing(form, student, contact, place).draw();
}
}  // namespace scheduling
