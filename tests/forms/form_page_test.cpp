#include "forms/form_page.h"

#include <gtest/gtest.h>

#include <ranges>

#include "forms/student_info/contact_block.h"
#include "forms/student_info/contact_fields.h"
#include "platform/print.h"
#include "session/session.h"

namespace {
FormItem part(const FormType& type, int contacts, const char* field, Rect at) {
  return {.kind = type.group, .rect = at, .group = {1, contacts, field}};
}

struct BlockCase {
  const char* what;
  const FormType& type;
  int groupType;
  Rect box, items;
  int rows, columns;
};
}  // namespace

TEST(FormPage, AGroupRepeatsAsOftenAsItsBoxHasRoom) {
  const BlockCase cases[] = {
      {"four contacts", StuInfoForms, 0, {0, 0, 200, 125}, {5, 5, 150, 17}, 3, 1},
      {"the gap behind the last one must fit too", StuInfoForms, 0, {0, 0, 200, 65}, {0, 5, 150, 17}, 1, 1},
      {"two columns", StuInfoForms, 1, {0, 0, 500, 20}, {0, 0, 150, 20}, 1, 2},
      {"one certain contact", StuInfoForms, 8, {0, 0, 900, 900}, {0, 0, 10, 10}, 1, 1},
      {"courses", ReportCardForms, 0, {0, 0, 150, 180}, {1, 1, 140, 14}, 13, 1},
  };
  for (const BlockCase& c : cases) {
    Form form(c.type);
    form.items = {part(c.type, c.groupType, "BOX", c.box), part(c.type, c.groupType, "Name (All)", c.items)};
    const Repeats found = repeats(form, form.items[1].group);
    EXPECT_EQ(found.rows, c.rows) << c.what;
    EXPECT_EQ(found.columns, c.columns) << c.what;
    form.items.erase(form.items.begin());
    EXPECT_EQ(repeats(form, form.items[0].group).rows, 1) << "without a box";
  }
}

TEST(FormPage, ItemsLieWhereTheDesignerPutThem) {
  Form form(StuInfoForms);
  form.items = {{.kind = 0, .rect = {72, 72, 216, 100}, .pointSize = 12, .alignment = AlignedRight, .frame = 1},
                {},
                {.kind = 4, .rect = {90, 723, 270, 774}}};
  std::vector<int> kinds;
  const auto pages =
      PrintJob_LayOut([&] {
        kinds.clear();
        drawForm(form, PrintJob.pageRect, [&](const FormItem& item, const Rect&, const Rect& text) {
          kinds.push_back(item.kind);
          if (item.kind == 4)
            drawMailingLabel(item, text, PrintJob.pageRect, {"Mrs. Eve Smith", "5 Elm St", "Ely, MN  55731"});
          else
            drawWords(item, text, "Dear parents of the children");
        });
      }).pages;
  EXPECT_EQ(kinds, (std::vector{0, 4}));
  ASSERT_EQ(pages.size(), 1u);
  EXPECT_EQ(Page_Rows(pages[0]), (std::vector<std::string>{"Dear parents of the", "children", "Mrs. Eve Smith",
                                                           "5 Elm St", "Ely, MN  55731"}));
  std::vector<DrawnText> texts;
  std::vector<DrawnArea> areas;
  for (const auto& item : pages[0].items) {
    if (const auto* text = std::get_if<DrawnText>(&item)) texts.push_back(*text);
    if (const auto* area = std::get_if<DrawnArea>(&item)) areas.push_back(*area);
  }
  ASSERT_EQ(areas.size(), 2u);
  EXPECT_EQ(areas[0].rect.left, 600 - 150) << "an inch from the edge of the paper, not of what can be printed";
  EXPECT_EQ(areas[0].rect.width(), 1200);
  EXPECT_EQ(texts[0].place.right, areas[0].rect.right);
  EXPECT_EQ(areas[1].rect.right, PrintJob_LayOut([] {}).setup.width * 600 - 300) << "the mark for folding";
}

TEST(FormPage, AContactBlockHasRowsForTheChosenFieldsOnly) {
  std::vector<bool> wanted;
  for (const std::string_view name : std::views::transform(ContactBlockFields, &ContactBlockField::name))
    wanted.push_back(name == "Type" || name == "Email");
  const auto items = ContactBlock({.fields = wanted, .labels = false, .lines = false}, 1);
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[1].rect.top - items[2].rect.top, 18) << "the e-mail address follows on the type";

  const auto rowOf = [](const std::string& name) {
    return std::ranges::find_if(ContactBlockFields, [&](const auto& field) { return field.name == name; })->row;
  };
  for (int n = 1; n <= 8; ++n) EXPECT_EQ(rowOf(Fmt("Phone%d Descr", n)), rowOf(Fmt("Phone%d", n)));
}

TEST(FormPage, ContactFields) {
  FoundContact c{.slot = 2,
                 .link = {.IsIncludeInMailings = true, .RecordType = 3, .Description = "Aunt"},
                 .contact = {.Title = "Ms.",
                             .FirstName = "Eve",
                             .LastName = "Lund",
                             .Address = "5 Elm St",
                             .City = "Ely",
                             .State = "MN",
                             .Zip = "55731",
                             .SupervisorPassword = "secret"}};
  c.contact.Phones[1] = {30, "555-0101", "evenings"};
  const std::pair<const char*, const char*> cases[] = {{"Name (Emer)", "Ms. Eve Lund"},
                                                       {"Name (All)", "Ms. Eve Lund"},
                                                       {"City, State Zip (All)", "Ely, MN  55731"},
                                                       {"Address2 (Prim)", ""},
                                                       {"Address (Prim)", "5 Elm St"},
                                                       {"PhoneHome (Prim)", ""},
                                                       {"PhoneCell1 (Prim)", "555-0101"},
                                                       {"PhCell1 Descr (All)", "evenings"},
                                                       {"Phone1 (All)", ""},
                                                       {"Phone2 (Prim)", "(Cell 1) 555-0101"},
                                                       {"Phone2 (All)", "(Cell 1) 555-0101 evenings"},
                                                       {"Phone2 Descr (All)", "evenings"},
                                                       {"Type (Cont3)", "Emergency"},
                                                       {"Relation (All)", "Aunt"},
                                                       {"Password (Prim)", "****"},
                                                       {"Mailings (All)", "Y"},
                                                       {"Reports (All)", "N"},
                                                       {"Phone7 (Prim)", ""}};
  for (const auto& [field, text] : cases) EXPECT_EQ(forms::ContactFieldText(field, c), text) << field;
}
