#include <cctype>

#include "gallery.h"
#include "platform/text.h"

namespace {
struct Sample {
  const char *word, *text;
};
// Chosen by a word in the item's name, such as "birthDate_1105".
constexpr Sample samples[] = {{"date", "03/15/18"},
                              {"birth", "11/02/05"},
                              {"phone", "612-555-0148"},
                              {"zip", "55401"},
                              {"city", "Minneapolis"},
                              {"state", "MN"},
                              {"mail", "a.christopherson@example.org"},
                              {"street", "2208 Hennepin Ave S"},
                              {"address", "2208 Hennepin Ave S"},
                              {"building", "Washington Elementary"},
                              {"school", "Washington Elementary"},
                              {"course", "Algebra II"},
                              {"teacher", "Oppenheimer-Lindqvist"},
                              {"term", "Semester 1"},
                              {"period", "3"},
                              {"grade", "10"},
                              {"year", "2018"},
                              {"time", "8:15 AM"},
                              {"amount", "12.50"},
                              {"count", "12"},
                              {"from", "1"},
                              {"number", "104233"},
                              {"first", "Alexandra"},
                              {"name", "Christopherson, Alexandra"}};

const char* TextFor(const QWidget& item) {
  const QString name = item.objectName().toLower();
  for (const auto& [word, text] : samples)
    if (name.contains(word)) return text;
  return "Sample";
}

constexpr const char* students[] = {
    "Abernathy, Jo", "Christopherson, Alexandra", "Garcia-Lindqvist, Maria", "Lee, Bo", "O'Brien, Sean",
    "Vang, Mai See", "Yellow Horse, Thomas"};

void DrawSample(const Rect& r) {
  Pen_SetColor(0xC0C0C0);
  Rect_Frame(r);
  for (int y = 4, n = 0; y + 14 < r.height() && n < 3; y += 14) Text_Draw(6, y, students[n++]);
}

void Fill(ItemId id, QWidget& item, std::vector<CellList>& lists) {
  if (qobject_cast<QLineEdit*>(&item) || qobject_cast<QPlainTextEdit*>(&item)) {
    DlgItem_SetTextNoFocus(id, TextFor(item));
  } else if (qobject_cast<QComboBox*>(&item)) {
    Combo_Append(id, TextFor(item));
    Combo_SetSelection(id, 1);
  } else if (qobject_cast<QTreeView*>(&item)) {
    CellList& list = lists.emplace_back(id, nullptr);
    for (const char* name : students) List_AddRow(list, name);
    List_SelectRow(list, 1);
  } else if (auto* bar = qobject_cast<QProgressBar*>(&item)) {
    bar->setValue(bar->maximum() * 2 / 5);
  } else if (qobject_cast<QScrollBar*>(&item)) {
    ScrollBar_Set(id, 3, 1, 10, 2);
  } else if (auto* drawn = dynamic_cast<UserItem*>(&item); drawn && drawn->frameShape() == QFrame::NoFrame) {
    drawn->draw = DrawSample;
  }
}
}  // namespace

std::vector<CellList> FillItems(DlgWindow& window) {
  std::vector<CellList> lists;
  QSet<QObject*> chosen;  // boxes whose first radio button is set
  for (QWidget* item : window.findChildren<QWidget*>()) {
    const ItemId id = window.IdOf(item);
    if (!id || window.Item(id) != item) continue;
    Fill(id, *item, lists);
    if (auto* radio = qobject_cast<QRadioButton*>(item); radio && !chosen.contains(radio->parent())) {
      chosen.insert(radio->parent());
      radio->setChecked(true);
    }
  }
  return lists;
}
