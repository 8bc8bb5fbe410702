// What Qt would do behind the program's back, and what users with a keyboard, a screen reader or a small screen need.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QTest>
#include <clocale>

#include "platform/alerts.h"
#include "platform/lists.h"
#include "platform/popups.h"
#include "platform/qt/ui.h"
#include "support/ui_script.h"

using testing::ElementsAre;

namespace {
constexpr int allItems = 90001, twoLists = 90011, headings = 90021;

std::vector<ItemId> HitsUntilOK() {
  std::vector<ItemId> hits;
  while (hits.empty() || hits.back() != OK) hits.push_back(Dlg_Modal());
  return hits;
}

std::string Spoken(const QWidget* item) {  // by a screen reader, besides the item's value
  QAccessibleInterface* spoken = QAccessible::queryAccessibleInterface(const_cast<QWidget*>(item));
  for (const auto& [label, relation] : spoken->relations(QAccessible::Label)) return S(label->text(QAccessible::Name));
  return S(spoken->text(qobject_cast<const QComboBox*>(item) ? QAccessible::Description : QAccessible::Name));
}
}  // namespace

TEST(Windows, DontShowAPasswordThatMissedItsField) {
  UiScript ui;
  ui.type("secret").key("Tab").check([] { EXPECT_EQ(Dlg_Front()->message, "Nothing can be typed at \"OK\"."); });
  ui.answer("").click(OK);
  const DlgScope dlg(allItems);
  qobject_cast<QLineEdit*>(Item(1101))->setEchoMode(QLineEdit::Password);
  DlgItem_SelectText(OK);
  Win_Show(dlg);
  HitsUntilOK();
}

TEST(Windows, EndTheDragOfAScrollBarBelowThem) {
  UiScript ui;
  ui.check([] {
      QWidget* bar = Item(2801);
      QTest::mousePress(bar, Qt::LeftButton, {}, {30, 5});
      QMouseEvent move(QEvent::MouseMove, QPointF(200, 5), bar->mapToGlobal(QPointF(200, 5)), Qt::NoButton,
                       Qt::LeftButton, {});
      QCoreApplication::sendEvent(bar, &move);
    })
      .answer("Locked")
      .click(OK);
  const DlgScope dlg(allItems);
  ScrollBar_Set(2801, 1, 1, 100, 10);
  bool told = false;
  ScrollBar_SetProc(2801, [&](int, int) {
    if (!std::exchange(told, true)) WarningBox("Locked.");
  });
  EXPECT_THAT(HitsUntilOK(), ElementsAre(2801, OK));
}

TEST(Windows, ShowAmpersandsAsTheyAre) {
  const DlgScope dlg(allItems);
  auto* label = ItemAs<QLabel>(2501);
  label->setBuddy(Item(1101));
  DlgItem_SetText(2501, "Reading & Writing");
  EXPECT_EQ(label->text(), "Re&ading && Writing:");  // otherwise it would underline the blank
  EXPECT_EQ(DlgItem_GetText(2501), "Reading & Writing:");
}

TEST(Windows, KeepTheirButtonsInSightOnASmallScreen) {
  const DlgScope dlg(allItems);
  ItemAs<QLineEdit>(1101)->setMinimumSize(3000, 3000);
  Win_Show(dlg);
  for (const ItemId button : {ItemId{OK}, ItemId{Cancel}})
    EXPECT_EQ(Item(button)->visibleRegion().boundingRect(), Item(button)->rect());
  EXPECT_LE(Dlg_Front()->width(), Dlg_Front()->screen()->availableGeometry().width());
}

TEST(Windows, StayNarrowWhenAPopupHasALongEntry) {  // and need not measure its list
  const auto width = [](std::size_t characters) {
    const DlgScope dlg(allItems);
    Popup_Menu(4600).items = {std::string(characters, 'm')};
    Popup_Show(2701, 4600, 1);
    return Dlg_Front()->sizeHint().width();
  };
  EXPECT_EQ(width(400), width(40));
}

TEST(Windows, KeepOnlyCharactersThatCanBeStored) {
  const struct {
    const char *pasted, *kept;
  } cases[] = {{"Nguy\u1ec5n", "Nguy\xean"},  // its base letter
               {"Zoe\u0308 \u2013 \u201cZ\u201d", "Zo\xeb \x96 \x93Z\x94"},
               {"\u0141ukasz", "ukasz"},
               {"up\u2011front\u00a0\u22121 \u2153", "up-front -1 1/3"},  // from a word processor
               {"104233\r\n", "104233"},                                  // a spreadsheet cell
               {"Ann\tLee", "Ann Lee"}};
  for (const auto& [pasted, kept] : cases) {
    UiScript ui;
    ui.check([&] { QGuiApplication::clipboard()->setText(pasted); }).key("Ctrl+V").click(OK);
    const DlgScope dlg(allItems);
    EXPECT_THAT(HitsUntilOK(), ElementsAre(1101, OK));
    EXPECT_EQ(DlgItem_GetText(1101), kept) << pasted;
  }
}

TEST(Windows, LeaveTheDecimalPointOnDesktopsThatWriteAComma) {
  App();
  EXPECT_STREQ(std::setlocale(LC_NUMERIC, nullptr), "C");  // the tests run in another locale
}

TEST(Windows, LetTheKeyboardLeaveEveryItem) {
  UiScript ui;
  ui.click(1103).key("Tab").key("Space").click(OK);
  const DlgScope dlg(allItems);
  EXPECT_THAT(HitsUntilOK(), ElementsAre(1103, 1001, OK));
}

TEST(Windows, NameTheirFieldsForScreenReaders) {
  const DlgScope lists(twoLists);
  EXPECT_EQ(Spoken(Item(2601)), "Areas");
  EXPECT_EQ(Spoken(Item(2602)), "Chosen");
  const DlgScope rows(headings);
  EXPECT_EQ(Spoken(Item(1101)), "Monday AM");
  EXPECT_EQ(Spoken(Item(2701)), "Monday PM");
  EXPECT_EQ(Spoken(Item(1102)), "At most AM");
  EXPECT_EQ(Spoken(Item(1103)), "Comment");
}

TEST(Windows, GrowWhereTheirItemsCanUseTheRoom) {
  struct {
    int form;
    ItemId item;
    QSize more;  // what the item gains when the user makes the window 100 wider and taller
  } const cases[] = {{twoLists, 2601, {50, 100}}, {headings, 1103, {100, 0}}};
  for (const auto& [form, item, more] : cases) {
    const DlgScope dlg(form);
    Win_Show(dlg);
    const QSize before = Item(item)->size();
    Dlg_Front()->resize(Dlg_Front()->size() + QSize(100, 100));
    Deliver();
    EXPECT_EQ(Item(item)->size() - before, more) << form;
  }
}

TEST(Windows, KeepTheirLayoutWhenItemsAreHiddenLater) {
  const auto hideRow = [] { DlgItem_Hide(1001), DlgItem_Hide(1102); };
  const DlgScope whole(headings), shorter(headings);
  hideRow();
  for (const Dialog dlg : {Dialog(whole), Dialog(shorter)}) Win_Show(dlg);
  EXPECT_LT(Dialog(shorter)->height(), Dialog(whole)->height());
  const PortScope on(whole);
  const QPoint below = Item(1103)->mapTo(whole, QPoint());
  hideRow();
  Deliver();
  EXPECT_EQ(Item(1103)->mapTo(whole, QPoint()), below);
}

TEST(Windows, ScrollWhenTheyAreLargerThanTheScreen) {
  std::string form = "<ui version=\"4.0\"><widget class=\"QDialog\" name=\"d\"><layout class=\"QVBoxLayout\">";
  for (const char* name : {"QLineEdit\" name=\"first_1101", "QPushButton\" name=\"ok_1"})
    form += "<item><widget class=\"" + std::string(name) +
            "\"><property "
            "name=\"minimumSize\"><size><width>80</width><height>600</height></size></property></widget></item>";
  QBuffer file;
  file.setData(QByteArray::fromStdString(form + "</layout></widget></ui>"));
  file.open(QIODevice::ReadOnly);
  UiScript ui;
  ui.type("A").key("Tab").key("Space");
  const DlgScope dlg(Form_Load(file));
  DlgItem_SelectText(1101);
  EXPECT_THAT(HitsUntilOK(), ElementsAre(1101, OK));
  EXPECT_LT(Dlg_Front()->height(), QGuiApplication::primaryScreen()->availableSize().height());
  EXPECT_FALSE(Item(OK)->visibleRegion().isEmpty());
}
