// Checks that every form opens, and that nothing in it works against layouts, item numbers and keys.
#include <gtest/gtest.h>

#include <algorithm>
#include <ranges>
#include <set>

#include "platform/qt/ui.h"

namespace {
// Checks the file itself, not the window built from it.
void CheckText(const QString& path) {
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::ReadOnly));
  static const QSet<QString> unwanted = {"tabstops", "connections", "customwidgets", "resources"};
  static const QSet<QString> set = {"geometry", "font", "styleSheet"};
  for (QXmlStreamReader xml(&file); !xml.atEnd();) {
    const QXmlStreamReader::TokenType token = xml.readNext();
    EXPECT_FALSE(xml.text().contains(u"READ-ONLY")) << "ReadOnly_Show says it, with the reason";
    if (token != QXmlStreamReader::StartElement) continue;
    EXPECT_FALSE(unwanted.contains(xml.name().toString())) << "has " << S(xml.name().toString());
    const QString property = xml.name() == u"property" ? xml.attributes().value("name").toString() : "";
    EXPECT_FALSE(set.contains(property)) << "line " << xml.lineNumber() << " sets " << S(property);
  }
}

void CheckNames(const DlgWindow& window) {
  std::set<const QWidget*> named;
  for (const auto* label : window.findChildren<QLabel*>()) named.insert(label->buddy());
  for (const auto* each : window.findChildren<QWidget*>()) {
    const ItemId id = each->objectName().section('_', -1).toInt();
    const bool field = id && each->focusPolicy() != Qt::NoFocus && !each->property("title").isValid() &&
                       !qobject_cast<const QAbstractButton*>(each) && !qobject_cast<const QTabWidget*>(each);
    EXPECT_TRUE(!field || named.contains(each) || !each->accessibleName().isEmpty())
        << "item " << id << " needs a label before it or an accessibleName, which screen readers say";
  }
}

void CheckWindow(const DlgWindow& window) {
  std::map<ItemId, int> uses;
  std::map<QObject*, std::set<ItemId>> groups;
  for (const QWidget* each : window.findChildren<QWidget*>()) {
    const ItemId id = each->objectName().section('_', -1).toInt();
    if (!id) continue;
    EXPECT_EQ(++uses[id], 1) << "two items have the number " << id;
    if (qobject_cast<const QRadioButton*>(each)) groups[each->parent()].insert(id);
  }
  for (const auto& [parent, ids] : groups) {
    EXPECT_NE(parent, &window) << "the radio buttons from " << *ids.begin() << " need a box of their own";
    EXPECT_EQ(*ids.rbegin() - *ids.begin() + 1, static_cast<int>(ids.size()))
        << "two groups in the box of " << *ids.begin();
  }
}

// A window with a field "find_..." and a horizontal bar steps through records.
void CheckStepping(const DlgWindow& window) {
  const auto finds = window.findChildren<QLineEdit*>(QRegularExpression("^find_"));
  QList<QScrollBar*> bars = window.findChildren<QScrollBar*>(QRegularExpression("_\\d+$"));
  bars.removeIf([](const QScrollBar* bar) { return bar->orientation() != Qt::Horizontal; });
  if (finds.isEmpty() || bars.isEmpty()) return;
  const QLayout* row = window.layout()->itemAt(0)->layout();
  EXPECT_TRUE(row && row->indexOf(finds.front()) >= 0 && row->indexOf(bars.front()) >= 0)
      << "Find and the bar belong into the first row";
}

// Buttons whose letters are all taken; # is a number. Form 133's gets one when its window is set up for its state.
const std::set<std::string> withoutLetter = {"133 Edit Programs Fact...", "135 Add", "135 Clear All", "135 Remove",
                                             "150 Grade #"};

void CheckLetters(const std::string& form, const DlgWindow& window) {
  struct Letter {
    QString letter;
    const QWidget* pane;
    bool isButton;
  };
  std::vector<Letter> seen;
  for (auto* each : window.findChildren<QWidget*>()) {
    const QString text = each->property(qobject_cast<const QGroupBox*>(each) ? "title" : "text").toString();
    EXPECT_FALSE(text.contains(QRegularExpression("&\\d"))) << S(text) << " marks a digit, which may begin an amount";
    if (!Letter_Leads(*each)) continue;
    const QString letter = QKeySequence::mnemonic(text).toString();
    EXPECT_FALSE(text.contains(QRegularExpression("&&?[^&\\w ]"))) << S(text) << " shows its \"&\"";
    if (letter.isEmpty()) {
      EXPECT_TRUE(text.isEmpty() || !qobject_cast<const QPushButton*>(each) ||
                  withoutLetter.contains(form + " " + S(QString(text).replace(QRegularExpression("\\d+"), "#"))))
          << S(text) << " has no letter";
      continue;
    }
    EXPECT_TRUE(Letter_Unmarked(text) != "OK" || letter == "Alt+O") << "OK has " << S(letter);
    const QWidget* pane = PaneOf(each);
    const bool isButton = qobject_cast<const QPushButton*>(each);
    for (const Letter& other : seen) {
      const bool share = other.pane && pane && other.pane != pane && other.isButton && isButton;
      EXPECT_FALSE(other.letter == letter && !share) << S(text) << " shares its letter";
    }
    seen.push_back({letter, pane, isButton});
  }
}

void CheckButtons(DlgWindow& window) {
  const QWidget* cancel = window.Item(Cancel);
  if (!cancel || !window.Item(OK)) return;
  window.layout()->activate();
  EXPECT_LE(window.Item(OK)->x(), cancel->x()) << "Cancel belongs behind OK";
}
}  // namespace

TEST(Forms, AllLoadAndKeepTheRules) {
  for (const QString& name : QDir(":/dialogs").entryList()) {
    SCOPED_TRACE("form " + S(name));
    CheckText(":/dialogs/" + name);
    const auto window = Form_Load(name.section('.', 0, 0).toInt());
    CheckWindow(*window);
    CheckNames(*window);
    CheckStepping(*window);
    CheckButtons(*window);
    CheckLetters(S(name.section('.', 0, 0)), *window);
  }
}
