// Long lists: filled, shown and painted for the first time.
#include "platform/lists.h"

#include "bench.h"
#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
constexpr int rows = 10000;
constexpr ItemId item = 2601;

struct Student {
  int number, grade;
  std::string name;
};

const std::vector<Student>& Students() {
  static const std::vector<Student> students = [] {
    constexpr std::array names = {"Anderson, Bettina", "Christopherson, Alexandra", "Garcia Lopez, Ana",
                                  "Nguyen, Minh"};
    std::vector<Student> made;
    for (int n = 0; n < rows; ++n) made.push_back({10000 + n, n % 13, Fmt("%s %d", names[n % names.size()], n)});
    return made;
  }();
  return students;
}

QBuffer& Form() {
  static QBuffer form;
  form.close();
  form.setData(
      "<ui version=\"4.0\"><widget class=\"QDialog\" name=\"d\"><layout class=\"QVBoxLayout\"><item>"
      "<widget class=\"QTreeView\" name=\"students_2601\"><property name=\"minimumSize\"><size><width>400</width>"
      "<height>500</height></size></property></widget></item></layout></widget></ui>");
  form.open(QIODevice::ReadOnly);
  return form;
}

void ShowColumns() {
  const DlgScope dialog(Form_Load(Form()));
  RowList<Student> list(item, {{"Number", 8, Align::Right, [](auto& s) { return std::to_string(s.number); }},
                               {"Name", 30, Align::Left, [](auto& s) { return s.name; }},
                               {"Grade", 6, Align::Right, [](auto& s) { return std::to_string(s.grade); }}});
  list.Show(Students());
  Win_Show(dialog);
  Deliver();
}

void ShowDrawn() {
  const DlgScope dialog(Form_Load(Form()));
  CellList list(item, [](const CellDraw& c) { Text_Draw(3, 1, c.data); });
  for (const Student& s : Students()) List_AddRow(list, s.name);
  Win_Show(dialog);
  Deliver();
}

void ShowPlainly() {
  QStandardItemModel model(0, 3);
  for (const Student& s : Students())
    model.appendRow({Child<QStandardItem>(QString::number(s.number)), Child<QStandardItem>(Q(s.name)),
                     Child<QStandardItem>(QString::number(s.grade))});
  QTreeView view;
  view.setUniformRowHeights(true);
  view.setModel(&model);
  view.resize(400, 500);
  view.show();
  QCoreApplication::processEvents();
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "lists: 10,000 rows in columns fill and show", .work = ShowColumns, .plain = ShowPlainly});
  cases.push_back({.name = "lists: 10,000 drawn rows fill and show", .work = ShowDrawn, .plain = ShowPlainly});
}

const BenchCases announced{addCases, BenchNeeds::Nothing};
