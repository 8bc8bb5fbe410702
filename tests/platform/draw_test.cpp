#include "platform/draw.h"

#include <gmock/gmock.h>

#include "platform/qt/ui.h"

using testing::ElementsAre;

namespace {

TEST(Drawings, AreReadLineByLine) {
  const Page page = Record([] {
    Text_Draw(200, 14, "85.5", Align::Right);
    Text_Draw(5, 15, "Smith");
    Text_Draw(5, 0, "Name");
    Text_Draw(200, 0, "Score", Align::Center);
    Pen_Line(200, 13);
    Rect_Fill({0, 40, 60, 66}, 0xFF0000);
  });
  EXPECT_THAT(Page_Rows(page), ElementsAre("Name | Score", "Smith | 85.5"));
}

TEST(Drawings, StartPlainAndLeaveNothingBehind) {
  const int plain = Text_PixelWidth("Attendance");
  Record([&] {
    EXPECT_EQ(Text_PixelWidth("Attendance"), plain);
    Text_SetFace(Bold);
    EXPECT_GT(Text_PixelWidth("Attendance"), plain);
    Text_SetFace(static_cast<Face>(Bold + Italic));  // there is no such face
    EXPECT_EQ(Text_PixelWidth("Attendance"), plain);
    Text_SetFontSet("Arial", 120);
    Record([&] { EXPECT_EQ(Text_PixelWidth("Attendance"), plain); });
    EXPECT_GT(Text_PixelWidth("Attendance"), plain);
  });
  EXPECT_EQ(Text_PixelWidth("Attendance"), plain);
}

TEST(Drawings, ShortenTexts) {
  const int three = Text_PixelWidth("Att...");
  EXPECT_EQ(Text_TruncateToWidth(three, "Attendance"), "Att...");
  EXPECT_EQ(Text_TruncateToWidth(three, "Att"), "Att");
  EXPECT_EQ(Text_TruncateToWidth(1, "Attendance"), "Attendance");  // nothing fits: nothing changes
  EXPECT_EQ(Text_TruncateToWidth(Text_PixelWidth("MA...ICS"), "MATHEMATICS", true), "MA...ICS");
  const std::string line(300, 'x');
  EXPECT_EQ(Text_TruncateToWidth(Text_PixelWidth(line) - 1, line, true), line);
}

TEST(Drawings, WrapTexts) {
  const int width = Text_PixelWidth("parents called");
  const auto wrap = [&](std::string_view text) { return Text_WrapToWidth(width, text); };
  EXPECT_THAT(wrap("parents called twice   "), ElementsAre("parents called", "twice   "));
  EXPECT_THAT(wrap("one\r\n\r\ntwo\rthree\n"), ElementsAre("one", "", "two", "three"));
  EXPECT_THAT(wrap(""), ElementsAre());
  std::string joined;
  for (const auto& line : wrap("http://www.example.org/a/very/long/address")) {
    EXPECT_LE(Text_PixelWidth(line), width);
    joined += line;
  }
  EXPECT_EQ(joined, "http://www.example.org/a/very/long/address");

  const Rect box{0, 0, width, 2 * Text_GetMetrics().lineHeight()};
  const auto rows = [&](bool whole) {
    return Page_Rows(
        Record([&] { Text_DrawInBox(box, "parents called twice but nobody answered", Align::Right, whole); }));
  };
  EXPECT_THAT(rows(false), ElementsAre("parents called", "twice but"));
  EXPECT_EQ(rows(true).size(), 4u);
}

TEST(Drawings, ArePaintedWhereTheyWereDrawn) {
  QImage shown(40, 30, QImage::Format_RGB32);
  shown.fill(Qt::white);
  QPainter painter(&shown);
  Replay(Record([] {
           Rect_Fill({2, 2, 10, 10}, 0xFF0000);
           Pen_SetColor(0x0000FF);
           Rect_Frame({20, 2, 30, 10});
           Text_SetColor(0x00FF00);
           Text_Draw(2, 12, "HHH");
           Draw_Clipped({30, 20, 35, 25}, [] { Rect_Fill({28, 18, 40, 30}, 0x123456); });
           Rect_Fill({36, 0, 38, 2}, 0x123456);
         }),
         painter);
  painter.end();
  const auto color = [&](int x, int y) { return shown.pixel(x, y) & 0xFFFFFF; };
  EXPECT_EQ(color(2, 2), 0xFF0000u);
  EXPECT_EQ(color(9, 9), 0xFF0000u);
  EXPECT_EQ(color(10, 10), 0xFFFFFFu);
  EXPECT_EQ(color(29, 9), 0x0000FFu);
  EXPECT_EQ(color(25, 5), 0xFFFFFFu);
  EXPECT_EQ(color(30, 5), 0xFFFFFFu);
  EXPECT_EQ(color(34, 24), 0x123456u);
  EXPECT_EQ(color(35, 25), 0xFFFFFFu);
  EXPECT_EQ(color(37, 1), 0x123456u);
  int green = 0;
  for (int x = 2; x < 26; ++x) green += color(x, 18) != 0xFFFFFF && (color(x, 18) & 0x00FF00) == 0x00FF00;
  EXPECT_GE(green, 6);
}

TEST(Drawings, TakeTheColorsOfADarkDesktopUnlessTheyHaveAGround) {
  QPalette dark;
  dark.setColor(QPalette::Base, Qt::black);
  dark.setColor(QPalette::Text, QColor(0xEEEEEE));
  const auto lightest = [&](bool hasGround, Color color) {
    QImage shown(40, 20, QImage::Format_RGB32);
    shown.fill(Qt::black);
    QPainter painter(&shown);
    const auto draw = [&] {
      if (hasGround) Rect_Fill({0, 0, 40, 20}, 0x777777);
      Rect_Fill({5, 5, 10, 10}, color);
    };
    ReplayOnScreen(Record(draw), shown.size(), dark, painter);
    painter.end();
    return qGray(shown.pixel(7, 7));
  };
  EXPECT_EQ(lightest(false, 0), 0xEE);
  EXPECT_GT(lightest(false, 0x2020A0), 0x50);
  EXPECT_EQ(lightest(true, 0), 0);

  dark.setColor(QPalette::PlaceholderText, Qt::black);
  Style_New()->polish(dark);
  EXPECT_EQ(dark.color(QPalette::PlaceholderText).rgb(), dark.color(QPalette::Text).rgb());
}

TEST(Drawings, ReadPicturesOfAnySize) {
  const std::string folder = testing::TempDir();
  const auto picture = [&](int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.save(QString::fromStdString(folder + "picture.bmp"));
    return folder + "picture.bmp";
  };
  EXPECT_EQ(Image_Size(picture(125, 156)), (Point{125, 156}));
  EXPECT_EQ(Image_Size(picture(6000, 400)),
            (Point{3000, 200}));  // a new picture in the same file, larger than paper can show
  EXPECT_EQ(Image_Size(folder + "no picture.bmp"), (Point{0, 0}));
  EXPECT_EQ(Image_Size("no-such-picture.png"), (Point{0, 0}));

  QImage shown(40, 40, QImage::Format_RGB32);
  shown.fill(Qt::white);
  QPainter painter(&shown);
  Replay(Record([&] { Draw_Image({0, 0, 30, 30}, picture(100, 50)); }), painter);
  painter.end();
  EXPECT_EQ(shown.pixelColor(28, 13), Qt::red);
  EXPECT_EQ(shown.pixelColor(28, 17), Qt::white);
}

TEST(Drawings, FindFontsOfStoredForms) {
  EXPECT_TRUE(Text_FontExists("Arial"));
  EXPECT_TRUE(Text_FontExists("MS Sans Serif"));
  EXPECT_FALSE(Text_FontExists("No Such Face"));
}

}  // namespace
