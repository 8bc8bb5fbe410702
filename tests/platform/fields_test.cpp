#include "platform/fields.h"

#include <gtest/gtest.h>

#include "platform/phone_field.h"
#include "platform/qt/ui.h"
#include "support/ui_script.h"

namespace {
constexpr int allItems = 90001, genders = 4600;

struct Person {
  FixedText<6> name;
  bool operator==(const Person&) const = default;
};
struct Member : Person {
  std::int16_t grade = 1, gender = 1;
  std::uint8_t term = 1;
  bool member = false;
  bool operator==(const Member&) const = default;
};

Fields<Member> MemberFields() {
  return Fields<Member>({Field_Text(1101, &Member::name),
                         Field_Ranges(1102, &Member::grade, {{0, 12}, {98, 98}}, "Enter a grade from 0 to 12, or 98."),
                         Field_Check(1001, &Member::member), Field_Radio(2401, 3, &Member::term),
                         Field_Popup(2701, genders, &Member::gender).when([](auto& r) { return r.member; })});
}

// Plays the window. Returns the hits that reach it through the fields.
std::vector<ItemId> Edit(Fields<Member>& fields, Member& record) {
  Popup_Menu(genders).items = {"All", "Female", "Male"};
  fields.Show(record);
  std::vector<ItemId> hits;
  while (hits.empty() || hits.back() > Cancel)
    if (const ItemId hit = Dlg_Modal(); fields.Accept(hit, record)) hits.push_back(hit);
  return hits;
}
}  // namespace

TEST(Fields, WhatIsTypedAndChosenReachesTheRecord) {
  UiScript ui;
  ui.check([&] { EXPECT_FALSE(ui.visible(2701)); });
  ui.type(1101, "Johann").type(1102, " 098").click(1001).pick(2701, "Male").click(2403).click(OK);
  const DlgScope dlg(allItems);
  auto fields = MemberFields();
  Member record;
  EXPECT_EQ(Edit(fields, record).back(), OK);
  EXPECT_EQ(record, (Member{{"Johann"}, 98, 3, 3, true}));
  EXPECT_EQ(ui.text(1102), "98");
  EXPECT_TRUE(fields.changed);
}

TEST(Fields, ARefusedValueKeepsTheUserInItsField) {
  for (const char* wrong : {"13", "-1", "x", "1x", "99999999999"}) {
    UiScript ui;
    ui.type(1102, wrong).click(1001).answer("Enter a grade").click(1061).answer("Enter a grade");
    ui.type("7").click(1061).click(OK);  // replaces the selected text
    const DlgScope dlg(allItems);
    auto fields = MemberFields();
    Member record{.grade = 5};
    const auto hits = Edit(fields, record);
    EXPECT_EQ(std::ranges::count(hits, 1001), 0) << wrong;
    EXPECT_EQ(std::ranges::count(hits, 1061), 1);
    EXPECT_FALSE(DlgItem_GetCheck(1001));
    EXPECT_EQ(record, (Member{.grade = 7}));
  }
}

TEST(Fields, ATelephoneNumberTypedIntoTheOldOneIsRefused) {
  struct Contact {
    FixedText<16> phone;
    bool operator==(const Contact&) const = default;
  } contact{{"555-0142"}};
  UiScript ui;
  ui.click(1101).key("End").type("555-0199").click(OK).answer("\"555-0142555-0199\"").type("555-0199").click(OK);
  const DlgScope dlg(allItems);
  Fields<Contact> fields({Field_Phone(Field_Text(1101, &Contact::phone))});
  fields.Show(contact);
  for (bool done = false; !done;) {
    const ItemId hit = Dlg_Modal();
    done = fields.Accept(hit, contact) && hit == OK;
  }
  EXPECT_EQ(contact.phone, "555-0199");
}

TEST(Fields, WhatIsTypedOnAfterARefusalGoesNowhere) {
  struct Entry {
    int cents = 0, check = 0;
    bool operator==(const Entry&) const = default;
  };
  for (const UiScript::Speed speed : {UiScript::AllAtOnce, UiScript::OneByOne}) {
    UiScript ui;
    ui.type(1101, "").stream("12,50 Tab 77 Return y n", speed).answer("\"12,50\"").type("12.50").key("Tab");
    ui.type("77").click(OK);
    const DlgScope dlg(allItems);
    Fields<Entry> fields({Field_Cents(1101, &Entry::cents, {0, 99'999}), Field_Number(1102, &Entry::check, 0, 999)});
    Entry entry;
    fields.Show(entry);
    for (bool done = false; !done;) {
      const ItemId hit = Dlg_Modal();
      done = fields.Accept(hit, entry) && hit == OK;
    }
    EXPECT_EQ(entry, (Entry{1250, 77}));
  }
}

TEST(Fields, TabToAChoiceTakesWhatWasTyped) {
  UiScript ui;
  ui.type(1102, "13").key("Tab").answer("Enter a grade").type("7").key("Tab").click(OK);
  const DlgScope dlg(allItems);
  Fields<Member> fields({Field_Ranges(1102, &Member::grade, {{0, 12}}, "Enter a grade from 0 to 12."),
                         Field_Check(1001, &Member::member)});
  Member record;
  fields.Show(record);
  for (ItemId hit = 0; hit != OK;) {
    hit = Dlg_Modal();
    fields.Accept(hit, record);
  }
  EXPECT_EQ(record.grade, 7);
}

TEST(Fields, EscapeNeedsNoValidValue) {
  for (const ItemId closeItem : {Cancel, OK}) {
    UiScript ui;
    ui.type(1102, "13").click(1061).answer("Enter a grade").key("Esc");
    const DlgScope dlg(allItems);
    static_cast<Dialog>(dlg)->setProperty("closeItem", closeItem);
    auto fields = MemberFields();
    Member record;
    EXPECT_EQ(Edit(fields, record).back(), closeItem);
    EXPECT_EQ(record, Member());
  }
}

TEST(Fields, ADateShowsItsYearAndARefusalSaysWhy) {
  struct Entry {
    Seconds1904 date = 0;
    bool operator==(const Entry&) const = default;
  };
  const auto day = [](std::int16_t year, std::int16_t month, std::int16_t d) {
    return Date_RecordToSeconds({year, month, d});
  };
  UiScript ui;
  ui.check([&] { EXPECT_EQ(ui.text(1101), "03/15/2039"); })
      .type(1101, "03/15/2039")
      .click(1061)
      .type(1101, "2/30")
      .click(1061)
      .answer("not valid")
      .type("2/3/12")
      .click(1061)
      .answer("a date of this school year")
      .type("2/3")
      .click(1061)
      .click(OK);
  const DlgScope dlg(allItems);
  Fields<Entry> fields({Field_Date(1101, &Entry::date, {.year = 2017, .first = 2017}, "This date is not valid.",
                                   "Enter a date of this school year.")});
  Entry entry{day(2039, 3, 15)};
  fields.Show(entry);
  std::vector<Seconds1904> dates;
  for (ItemId hit = 0; hit != OK;)
    if (hit = Dlg_Modal(); fields.Accept(hit, entry) && hit == 1061) dates.push_back(entry.date);
  EXPECT_EQ(dates, (std::vector{day(2039, 3, 15), day(2018, 2, 3)}));
  EXPECT_EQ(ui.text(1101), "02/03/18");
}

TEST(Fields, NumbersOfEachKindAreReadAndShownAgain) {
  struct Amount {
    int value = 7;
    bool operator==(const Amount&) const = default;
  };
  const Field<Amount> tenths = Field_Tenths(1102, &Amount::value, {0, 2560}),
                      cents = Field_Cents(1102, &Amount::value, {-1000, 200000}),
                      year = Field_NumberOrBlank(1102, &Amount::value, {2000, 2050});
  struct Case {
    Field<Amount> field;
    const char *typed, *shown;
    int value;
    const char* refused = nullptr;
  };
  for (const Case& c : {Case{tenths, "1.25", "1.3", 13},
                        {tenths, " ", "0.0", 0},
                        {tenths, "256.1", "256.1", 7, "from 0.0 to 256.0"},
                        {cents, "$1,250.5", "1250.50", 125050},
                        {cents, "1.005", "1.01", 101},
                        {tenths, "0.57", "0.6", 6},
                        {cents, "0.0730", "0.0730", 7, "two numbers in one"},  // 30 was typed after the old value
                        {cents, "0.0307", "0.0307", 7, "two numbers in one"},  // or into it
                        {cents, "-.58", "-0.58", -58},
                        {cents, "1,25", "1,25", 7, "\"1,25\""},
                        {cents, "42949672.96", "42949672.96", 7, "\"42949672.96\""},
                        {year, "0", "", 0},
                        {year, "1999", "1999", 7, "0 or 2000 to 2050"},
                        {Field_PutBack(year), "1999", "7", 7, "\"1999\""}}) {
    SCOPED_TRACE(c.typed);
    UiScript ui;
    ui.type(1102, c.typed).click(OK);
    if (c.refused) ui.answer(c.refused);
    const DlgScope dlg(allItems);
    Fields<Amount> fields({c.field});
    Amount amount;
    fields.Show(amount);
    for (ItemId hit = 0; hit != OK;) fields.Accept(hit = Dlg_Modal(), amount);
    EXPECT_EQ(amount.value, c.value);
    EXPECT_EQ(ui.text(1102), c.shown);
  }
}
