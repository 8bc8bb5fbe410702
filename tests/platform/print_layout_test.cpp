#include "platform/print.h"

#include <gmock/gmock.h>

#include "platform/qt/ui.h"

using testing::ElementsAre;

namespace {

void Line(std::string_view text) {
  ReportText_At(PrintJob.textLeft, Align::Left, text);
  PrintJob.lineY += PrintJob.lineHeight;
}
void Header() { Line(Fmt("Class List   Page %d of %s", PrintJob.page, PageCount)); }
int LinesLeft() { return (PrintJob.pageHeight - PrintJob.lineY) / PrintJob.lineHeight; }

std::vector<std::vector<std::string>> Rows(const std::function<void()>& page, const PageSetup& setup = {}) {
  std::vector<std::vector<std::string>> rows;
  for (const Page& p : PrintJob_LayOut(page, setup).pages) rows.push_back(Page_Rows(p));
  return rows;
}

TEST(Layouts, BreakPagesUnderTheirHeader) {
  const auto pages = Rows([] {
    ReportPage_SetHeader(Header);
    Text_SetFace(Bold);
    while (LinesLeft() > 2) Line("filler");
    ReportPage_Need(2);
    Line("still fits");
    ReportPage_Need(3);  // only the first line of a three-line item would fit
    const int bold = Text_PixelWidth("item");
    Text_SetFace(Plain);
    EXPECT_LT(Text_PixelWidth("item"), bold);  // the header has not changed the face
    Line("item");
    ReportPage_Need(1000);
    Line("longer than any page");
  });
  ASSERT_EQ(pages.size(), 3u);
  EXPECT_EQ(pages[0].front(), "Class List   Page 1 of 3");
  EXPECT_EQ(pages[0].back(), "still fits");
  EXPECT_THAT(pages[1], ElementsAre("Class List   Page 2 of 3", "item"));
  EXPECT_THAT(pages[2], ElementsAre("Class List   Page 3 of 3", "longer than any page"));
}

TEST(Layouts, HaveNoPageWithoutContent) {
  EXPECT_EQ(Rows([] {}).size(), 0u);
  EXPECT_EQ(Rows([] { ReportPage_SetHeader(Header); }).size(), 0u);

  const auto pages = Rows([] {  // one class per page, the second without students
    for (const char* name : {"Algebra", "Art"}) {
      if (PrintJob.lineY > 1000) ReportLine_Next();
      ReportPage_SetHeader([=] { Line(name); });
      while (name[1] == 'l' && PrintJob.lineY < 1100) Line("student");
    }
  });
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_THAT(pages[1], ElementsAre("Art"));
  EXPECT_EQ(Rows([] {
              ReportPage_SetHeader(Header);
              Line("all there is");
              ReportLine_Next();
            }).size(),
            1u);
}

TEST(Layouts, HaveTheWidthsOfTheScreen) {
  for (const char* text : {"Anderson, Christopher", "AVAVA To. WWW", "1234567890.50 \xE9"}) {
    const int onScreen = Text_PixelWidth(text);  // Arial 8 point: 11 dots high there, 67 on the page
    PrintJob_LayOut([&] {
      Text_SetFontSet("Arial", 80);
      EXPECT_NEAR(Text_PixelWidth(text) * 11 / 67., onScreen, 1);
    });
  }
}

TEST(Layouts, FollowTheSetup) {
  struct Case {
    const char* text;
    int width, height;
  };
  for (const Case& c :
       {Case{"P", 4800, 6300}, Case{"L|1", 6300, 4800}, Case{"L|5", 8100, 4800}, Case{"P|5", 4800, 8100}}) {
    PrintJob_LayOut(
        [&] {
          EXPECT_EQ(PrintJob.pageWidth, c.width) << c.text;
          EXPECT_EQ(PrintJob.pageHeight, c.height) << c.text;
          EXPECT_EQ(PrintJob.pageRect, (Rect{-150, -150, c.width + 150, c.height + 150})) << c.text;
        },
        PageSetup_FromText(c.text));
  }
  int wide = 0;
  PrintJob_LayOut([&] { wide = Text_PixelWidth("Anderson"); });
  PrintJob_LayOut([&] { EXPECT_LT(Text_PixelWidth("Anderson"), wide * 9 / 10); },
                  {.height = 1, .margin = 0, .narrow = true});
}

TEST(Layouts, AreShiftedOnPaperOnly) {
  Print_SetShift(4);
  int shown = 0, printed = 0;
  PrintJob_LayOut([&] { shown = PrintJob.textLeft; });
  PrintJob_LayOut([&] { printed = PrintJob.textLeft; }, {}, true);
  EXPECT_EQ(printed, shown + 4 * PrintJob.charWidth);
  Print_SetShift(0);
}

TEST(Layouts, StartSpoolDocumentsWhereAsked) {
  const Document document = PrintJob_LayOut([] {
    for (int n = 0; n < 4; ++n) {
      if (n == 2) PrintJob_RestartDoc();
      if (n > 0) ReportLine_Next();
      if (n == 3) PrintJob_RestartDoc();
      Line("report");
    }
  });
  std::vector<bool> starts;
  for (const Page& page : document.pages) starts.push_back(page.newJob);
  EXPECT_THAT(starts, ElementsAre(false, false, true, true));
}

TEST(Layouts, PutTheNumberOfPagesWhereItWasAligned) {
  const auto place = [](Align align) {
    const Document document = PrintJob_LayOut([=] {
      for (int page = 0; page < 12; ++page) {
        if (page) ReportLine_Next();
        ReportText_At(2000, align, Fmt("of %s", PageCount));
      }
    });
    return std::get<DrawnText>(document.pages[0].items[0]);
  };
  EXPECT_EQ(place(Align::Left).text, "of 12");
  EXPECT_EQ(place(Align::Left).place.left, 2000);
  EXPECT_EQ(place(Align::Right).place.right, 2000);
  const Rect centered = place(Align::Center).place;
  EXPECT_NEAR(centered.left + centered.right, 4000, 2);
}

}  // namespace
