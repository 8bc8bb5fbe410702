#pragma once
// Window: the paper of report cards and midterm reports: where each form goes on it, and the parts that both print.
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "grades/report_cards/card_lines.h"
#include "platform/print.h"
#include "sql/tables/Sql_Contacts.h"

namespace grades {

int across(double inches), down(double inches);  // in the page's units

// Draws on the current line. A text wider than `room` is set smaller, and cut only if that doesn't help.
void drawFitted(int x, int room, std::string_view, Face = Plain);

// Draws the fold mark, and an address for window envelopes `top` inches below the form's edge if that is free.
constexpr double AddressTop = 10.05;
void drawAddress(const ContactRecord&, double top = AddressTop);

struct CardPaper {
  int formHeight;
  int points = 9;
  double spacing = 1;        // from line to line, in line heights
  double letterhead = 2.25;  // inches that stay free above a form that has a page to itself

  PageSetup setup() const;
};

class CardSheet {
 public:
  // For a page procedure: draws the forms 0 to count - 1, each starting on its first line.
  static void drawForms(const CardPaper&, int count, const std::function<void(int n, CardSheet&)>& draw);

  int left() const { return left_; }
  int place(int gradePlace) const;
  int advisorColumn() const { return commentColumn() + across(0.5); }

  void nextLine() const;
  bool hasRoom() const;  // for another line

  // Draws a table for each grid with lines, and the advisor next to the first headings. False: not all lines had room.
  using Headings = TextsByPlace (*)(CardGrid, std::span<const CardLine>);
  bool drawGrids(std::span<const CardLine>, Headings, std::string_view advisor) const;
  void drawMessages(std::span<const std::string>) const;  // at the bottom; leaves out those that don't fit

 private:
  CardSheet(const CardPaper&, int half);
  int teacherColumn() const { return left_ + across(1.15); }
  int commentColumn() const { return place(FirstGradePlace) + across(3.06); }
  double step() const { return PrintJob.lineHeight * paper_.spacing; }
  void drawByPlace(const TextsByPlace&, Face) const;
  void drawLine(const CardLine&) const;

  const CardPaper& paper_;
  int left_, bottom_;
};

// Forms end with the paper. Warns the user before the preview if the longest form would lose courses.
struct FormOfStudent {
  std::string student;
  std::span<const CardLine> lines;
};
void warnOfLostCourses(const CardPaper&, std::span<const FormOfStudent>,
                       const std::function<bool(int n, CardSheet&)>& drawWhole);

}  // namespace grades
