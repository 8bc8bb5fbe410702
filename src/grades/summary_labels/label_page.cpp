#include "grades/summary_labels/label_page.h"

#include <algorithm>

#include "grades/report_cards/card_sheet.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
enum class Part { First, Continuation };

// Inches from a course's name to its grade, from there to the right edge of its credit, and on to the next column.
constexpr double wideName = 0.83, narrowName = 0.69, gradeAndCredit = 0.36, columnGap = 0.09;

int headWidth() { return across(2.705) - 6; }

std::string nameText(const SummaryLabel& label, Part part) {
  return FormatStudentName_LastFirst(*label.student) + (part == Part::Continuation ? " (cont.)" : "");
}
std::string districtAndYear() {
  return Fmt("%s  %02d-%02d", DistrictNameText.c_str(), CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100);
}
bool districtFitsBesideName(const SummaryLabel& label, Part part) {
  return Text_PixelWidth(nameText(label, part)) + Text_PixelWidth(districtAndYear()) < headWidth();
}

struct Plan {
  const SummaryLabel* label;
  Part part;
  int rows;
  LabelColumns columns;

  std::span<const std::vector<const SummaryLabelEntry*>> shown() const {
    return std::span(columns).subspan(part == Part::First ? 0 : 3, 3);
  }
};

// A label and its continuation have the same number of rows, so that every grade is on exactly one of them.
void plan(std::vector<Plan>& plans, const SummaryLabel& label, LabelForm form) {
  const auto planFor = [&](Part longestName) {
    const int rows = (label.credits ? 10 : 12) + (form == SheetLabels) + districtFitsBesideName(label, longestName) -
                     !label.gradStatus.empty();
    return Plan{&label, Part::First, rows, distribute(label.entries, rows)};
  };
  const Plan alone = planFor(Part::First);
  if (std::ssize(label.entries) <= 3 * alone.rows) return plans.push_back(alone);
  plans.insert(plans.end(), 2, planFor(Part::Continuation));
  plans.back().part = Part::Continuation;
}

class Label {
 public:
  Label(const Plan& plan, int left) : plan_(plan), label_(*plan.label), left_(left) {}

  void draw(bool excusedTardies) const {
    const bool districtOnTop = districtFitsBesideName(label_, plan_.part);
    const std::string year = districtOnTop ? districtAndYear() : Fmt("%d-%d", CurrentSchoolYear, CurrentSchoolYear + 1);
    drawFitted(left_, headWidth() - Text_PixelWidth(year), nameText(label_, plan_.part));
    put(headWidth(), year, Align::Right);
    nextLine();
    numbers();
    courses();
    if (!label_.gradStatus.empty()) {
      put(0, label_.gradStatus);
      nextLine();
    }
    attendance(excusedTardies);
    totals();
    if (!districtOnTop) put(0, DistrictNameText);
  }

 private:
  void put(int x, std::string_view text, Align align = Align::Left) const { ReportText_At(left_ + x, align, text); }
  static void nextLine() { PrintJob.lineY += static_cast<int>(0.85 * PrintJob.lineHeight); }

  // Shortens the second line until it fits.
  void numbers() const {
    constexpr int seniors = 12;
    const StudentSummaryRecord& student = *label_.student;
    const std::string date = student.Grade != seniors ? ""
                             : label_.graduation      ? Date_ToText(label_.graduation)
                                                      : "--/--/--";
    std::string number = Fmt("#%d", student.StudentID), grade = "Gr " + GradeCodeText(student.Grade),
                graduation = date.empty() ? "" : "Grad " + date, idLabel = "ID:";
    const int idLeft = headWidth() - Text_PixelWidth(student.MarssAlternateID);
    const auto spare = [&] { return idLeft - Text_PixelWidth(idLabel + number + grade + graduation); };
    if (spare() <= 0) graduation = date;
    if (spare() <= 0) {
      idLabel.clear();
      number.erase(0, 1);
      grade = Str_RemoveBlanks(grade);
    }
    const int gap = std::max(spare() / 3, 0);
    for (int x = 0; const std::string& text : {number, grade, graduation}) {
      put(x, text);
      x += Text_PixelWidth(text) + gap;
    }
    put(idLeft, idLabel, Align::Right);
    put(headWidth(), student.MarssAlternateID, Align::Right);
    nextLine();
  }

  void courses() const {
    const int name = across(plan_.shown().back().empty() ? wideName : narrowName);
    const int width = name + across(gradeAndCredit);
    for (std::size_t row = 0; std::cmp_less(row, plan_.rows); ++row, nextLine())
      for (int x = 0; const auto& column : plan_.shown()) {
        if (row < column.size()) {
          drawFitted(left_ + x, name - PrintJob.charWidth / 2, column[row]->course);
          put(x + name, column[row]->grade);
          put(x + width, column[row]->credit, Align::Right);
        }
        x += width + across(columnGap);
      }
  }

  // Three labels with their values.
  void summary(const std::array<const char*, 3>& labels, const std::array<std::string, 3>& values) const {
    const int columns[] = {0, across(narrowName) + 3 * PrintJob.charWidth,
                           across(2 * narrowName + gradeAndCredit + columnGap) + 2 * PrintJob.charWidth};
    constexpr double valueAfter[] = {0.38, 0.38, 0.31};
    for (std::size_t n = 0; n < labels.size(); ++n) {
      put(columns[n], labels[n]);
      put(columns[n] + across(valueAfter[n]), values[n]);
    }
  }

  void attendance(bool excusedTardies) const {
    if (const auto& days = label_.attendance)
      summary({"Attend", "Absent", "Tardy"},
              {Fmt("%.1f", (*days)[TallyOf::DaysPresent]), Fmt("%.1f", (*days)[TallyOf::DaysAbsent]),
               Fmt("%.0f", (*days)[excusedTardies ? TallyOf::Tardies : TallyOf::TardiesUnx])});
    nextLine();
  }

  void totals() const {
    const Gpa cumulative = label_.cumulative.value_or(Gpa{});
    if (label_.credits) {
      summary({"Gr Cr", "Att Cr", "Pts"},
              {Fmt("%.2f", *label_.credits), Fmt("%.2f", cumulative.attempted), Fmt("%.3f", cumulative.points)});
      nextLine();
    }
    if (!label_.cumulative) return;
    if (District_SummaryLabelShowsRank()) put(0, "Rank");
    if (District_SummaryLabelShowsRank() && label_.rank.place > 0) {
      put(across(0.38), Fmt("%d/%d", label_.rank.place, label_.rank.of));
      put(across(narrowName + gradeAndCredit), Fmt("%d%%", label_.rank.percentile()));
    }
    if (District_SummaryLabelShowsCumGPA()) {
      put(across(1.562), "Cum GPA");
      put(across(2.062), Fmt("%.3f%s", cumulative.gpa, cumulative.incomplete ? " INC" : ""));
    }
    nextLine();
  }

  const Plan& plan_;
  const SummaryLabel& label_;
  int left_;
};
}  // namespace

// Sixteen lines fill a pin-feed label from edge to edge.
PageSetup LabelPaper::setup() const {
  if (form == PinFeedLabels) return {.height = 2, .margin = 0, .narrow = true, .bodyPoints = 9};
  return {.narrow = true, .bodyPoints = 8};
}

LabelSheet summaryLabelSheet() {
  const double margin = PageSetup{}.margin;
  return {.columns = 2,
          .rows = 5,
          .width = 4,
          .height = 2,
          .left = 0.65 - margin,
          .top = (Preferences.LabelTopMargin - 1) / 1000.0 - 0.1 - margin};
}

void drawSummaryLabels(std::span<const SummaryLabel> labels, const LabelPaper& paper) {
  std::vector<Plan> plans;
  for (const SummaryLabel& label : labels) plan(plans, label, paper.form);
  if (paper.form == PinFeedLabels) {
    for (const Plan& each : plans) {
      if (&each != plans.data()) ReportLine_Next();
      PrintJob.lineY = PrintJob.topMargin + 4;
      Label(each, PrintJob.textLeft + across(PageSetup{}.margin)).draw(paper.excusedTardies);
    }
    return;
  }
  LabelSheet_Run(summaryLabelSheet(), paper.start, static_cast<int>(plans.size()),
                 [&](int n, const Rect& place) { Label(plans[n], place.left).draw(paper.excusedTardies); });
}

}  // namespace grades
