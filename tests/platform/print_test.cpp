#include "platform/print.h"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "platform/files.h"
#include "platform/qt/ui.h"
#include "support/ui_script.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

const bool noPrinters = qputenv("CUPS_SERVER", "/no/such/server");  // whatever this machine has

// Prints numbered pages of five lines each.
std::function<void()> Pages(int count) {
  return [count] {
    for (int page = 1; page <= count; ++page) {
      if (page > 1) ReportLine_Next();
      for (int line = 1; line <= 5; ++line, PrintJob.lineY += PrintJob.lineHeight)
        ReportText_At(PrintJob.textLeft, Align::Left, Fmt("page %d line %d", page, line));
    }
  };
}

std::vector<std::string> FirstLines(const UiScript& ui) {
  std::vector<std::string> lines;
  for (const auto& page : ui.printed) lines.push_back(page.at(0));
  return lines;
}

// Finds an item of the system's print dialog by its button text or its Qt object name.
template <class W>
W* InPrintDialog(const char* name) {
  for (const QWidget* window : QApplication::topLevelWidgets())
    for (W* each : window->findChildren<W*>())
      if (each->objectName() == name || each->property("text") == name) return each;
  return nullptr;
}

TEST(Printing, GoesFromThePreviewToTheChosenPages) {
  UiScript ui;
  ui.check([&] {
      EXPECT_EQ(ui.text(2702), "Page: 1 / 7");
      EXPECT_EQ(ui.rows(2701).at(0), "page 1 line 1");
    })
      .key("End")
      .check([&] { EXPECT_EQ(ui.rows(2701).back(), "page 7 line 5"); })
      .key("PgUp")
      .check([&] { EXPECT_NE(ui.text(2702), "Page: 7 / 7"); })
      .key("Home")
      .key("Down", 3)
      .key("Up")
      .check([&] { EXPECT_EQ(ScrollBar_GetPos(2801), 6); })
      .key("Home")
      .key("PgDown", 2)
      .check([&] { EXPECT_EQ(ui.text(2702), "Page: 2 / 7"); })
      .system("print", "3-5")
      .key("Return");
  EXPECT_EQ(PrintJob_Preview(Pages(7)), Printed::Yes);
  EXPECT_THAT(FirstLines(ui), ElementsAre("page 3 line 1", "page 4 line 1", "page 5 line 1"));
}

TEST(Printing, EndsWithoutPaper) {
  UiScript ui;
  ui.key("Esc");
  EXPECT_EQ(PrintJob_Preview(Pages(1)), Printed::No);
  const std::pair<const char*, Printed> answers[] = {
      {"", Printed::No}, {"text", Printed::TextFile}, {"html", Printed::HtmlFile}};
  for (const auto& [answer, result] : answers) {
    ui.system("print", answer);
    EXPECT_EQ(PrintJob_Print(Pages(1), {.textFile = true, .htmlFile = true}), result) << answer;
  }
  ui.answer("There are no pages in this document.");
  EXPECT_EQ(PrintJob_Preview([] {}), Printed::No);
  EXPECT_THAT(ui.printed, IsEmpty());
}

// The system's own print dialog. Without printers it writes a PDF.
struct PrintDialog : testing::Test {
  ~PrintDialog() override { fs::remove(file); }

  void open() {
    ui.system("print", "dialog").check([this] {
      InPrintDialog<QLineEdit>("filename")->setText(QString::fromStdString(file.string()));
    });
  }
  void press(const char* text) {
    ui.check([=] {
      auto* button = InPrintDialog<QPushButton>(text);
      ASSERT_TRUE(button) << text;
      button->click();
    });
  }

  const fs::path file = fs::temp_directory_path() / "print_dialog_test.pdf";
  UiScript ui;
};

TEST_F(PrintDialog, OffersOtherFilesWhereTheReportHasThem) {
  open();
  ui.check([] { EXPECT_FALSE(InPrintDialog<QPushButton>("Export to &HTML file")); });
  press("Export to &Text file");
  EXPECT_EQ(PrintJob_Print(Pages(1), {.textFile = true}), Printed::TextFile);

  open();
  press("Export to &HTML file");
  EXPECT_EQ(PrintJob_Print(Pages(1), {.setup = {.narrow = true}, .htmlFile = true}), Printed::HtmlFile);
}

TEST_F(PrintDialog, ReturnPrintsAlsoFromAChoice) {
  open();
  ui.check([] { InPrintDialog<QComboBox>("printers")->setFocus(); }).key("Return");
  EXPECT_EQ(PrintJob_Print(Pages(1)), Printed::Yes);
}

TEST_F(PrintDialog, PrintsTheChosenPages) {
  open();
  ui.check([] {
    InPrintDialog<QRadioButton>("printRange")->click();
    InPrintDialog<QSpinBox>("from")->setValue(3);
    InPrintDialog<QSpinBox>("to")->setValue(5);
  });
  press("&Print");
  EXPECT_EQ(PrintJob_Print(Pages(7)), Printed::Yes);
  std::string pdf;
  EXPECT_EQ(File_ReadAll(file, pdf), noErr);
  EXPECT_THAT(pdf, testing::HasSubstr("/Count 3"));
}

TEST_F(PrintDialog, KeepsThePaperUntilTheUserChangesIt) {
  int width = 0;
  const auto page = [&] {
    width = PrintJob.pageWidth;
    ReportText_At(0, Align::Left, "legal");
  };
  const PrintOptions legal{.setup = PageSetup_FromText("L|5")};
  open();
  press("&Print");
  EXPECT_EQ(PrintJob_Print(page, legal), Printed::Yes);
  EXPECT_EQ(width, 8100);

  fs::remove(file);
  open();
  ui.check([] {
    QTimer::singleShot(0, [] {
      auto* sizes = InPrintDialog<QComboBox>("pageSizeCombo");
      EXPECT_EQ(sizes->currentText(), "Legal");
      sizes->setCurrentIndex(sizes->findText("Letter", Qt::MatchStartsWith));
      static_cast<QDialog*>(sizes->window())->accept();
    });
    InPrintDialog<QPushButton>("properties")->click();  // returns when their dialog is closed
  });
  press("&Print");
  EXPECT_EQ(PrintJob_Print(page, legal), Printed::Yes);
  EXPECT_EQ(width, 6300);
}

TEST(Printing, LaysOutAgainForOtherPaperAndForAShift) {
  const auto page = [] {
    ReportText_At(PrintJob.textLeft, Align::Left, Fmt("%d", PrintJob.pageWidth + PrintJob.leftMargin));
  };
  UiScript ui;
  ui.system("print", "L|5").click(OK);
  EXPECT_EQ(PrintJob_Preview(page), Printed::Yes);
  Print_SetShift(4);
  ui.check([&] { EXPECT_THAT(ui.rows(2701), ElementsAre("4800")); }).system("print", "all").click(OK);
  EXPECT_EQ(PrintJob_Preview(page), Printed::Yes);
  Print_SetShift(0);
  EXPECT_THAT(FirstLines(ui), ElementsAre("8100", Fmt("%d", 4800 + PrintJob.leftMargin)));
}

TEST(Printing, StopsBetweenTwoSpoolDocuments) {
  UiScript ui;
  ui.system("print", "all").whilePolling(102, 4);
  const auto students = [] {
    for (int n = 1; n <= 4; ++n) {
      if (n > 1) PrintJob_RestartDoc(), ReportLine_Next();
      ReportText_At(0, Align::Left, Fmt("student %d", n));
      ReportLine_Next();
      ReportText_At(0, Align::Left, "second page");
    }
  };
  EXPECT_EQ(PrintJob_Print(students), Printed::No);
  EXPECT_THAT(FirstLines(ui), ElementsAre("student 1", "second page"));
}

TEST(Printing, ShowsNoPreviewOfTooManyPages) {
  UiScript ui;
  ui.answer("The document is too large to preview on the screen.").system("print", "32768");
  const auto page = [] {
    for (int n = 1; n <= 32768; ++n, n <= 32768 ? ReportLine_Next() : void())
      ReportText_At(0, Align::Left, Fmt("%d", n));
  };
  EXPECT_EQ(PrintJob_Preview(page), Printed::Yes);
  EXPECT_THAT(FirstLines(ui), ElementsAre("32768"));
}

TEST(Printing, TellsWhatARefusingPrinterDidNotPrint) {
  const std::string error = "An error occurred while attempting to print.";
  const std::pair<PageSetup, std::string> cases[] = {
      {{}, error + "  Error #"},
      {{.height = 1, .margin = 0, .narrow = true},
       error + "  The selected printer might not support the form size you selected."},
      {{.margin = 0, .narrow = true}, error}};
  UiScript ui;
  for (const auto& [setup, message] : cases) {
    ui.system("print", "printer no-such-printer").answer(message);
    EXPECT_EQ(PrintJob_Print(Pages(1), {.setup = setup}), Printed::No);
  }
}

TEST(Printing, LeavesTheFormerFileWhenTheDiskIsFull) {
  const fs::path file = fs::temp_directory_path() / "print_test.pdf";
  ASSERT_EQ(File_Replace(file, "former"), noErr);
  const auto before = std::signal(SIGXFSZ, SIG_IGN);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  const rlimit small{1000, limit.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  UiScript ui;
  ui.system("print", file.string()).answer("Input/output error");
  EXPECT_EQ(PrintJob_Print(Pages(2)), Printed::No);
  EXPECT_FALSE(Document_WritePdf(PrintJob_LayOut(Pages(2)), file));
  setrlimit(RLIMIT_FSIZE, &limit);
  std::signal(SIGXFSZ, before);

  std::string bytes;
  File_ReadAll(file, bytes);
  EXPECT_EQ(bytes, "former");
  EXPECT_TRUE(Document_WritePdf(PrintJob_LayOut(Pages(7)), file, 3, 5));
  File_ReadAll(file, bytes);
  EXPECT_THAT(bytes, StartsWith("%PDF"));
  EXPECT_THAT(bytes, testing::HasSubstr("/Count 3"));
  fs::remove(file);
}

TEST(Printing, ReducesPhotographsToWhatPaperShows) {
  const fs::path photo = fs::temp_directory_path() / "print_test.bmp", file = fs::temp_directory_path() / "photo.pdf";
  QImage noise(2000, 1500, QImage::Format_RGB32);
  for (int y = 0; y < noise.height(); ++y)
    QRandomGenerator(y).fillRange(reinterpret_cast<quint32*>(noise.scanLine(y)), noise.width());
  ASSERT_TRUE(noise.save(QString::fromStdString(photo.string())));
  const auto page = [&] { Draw_Image({0, 0, 600, 600}, photo.string()); };  // an inch
  ASSERT_TRUE(Document_WritePdf(PrintJob_LayOut(page), file));
  EXPECT_GT(fs::file_size(file), 10'000u);
  EXPECT_LT(fs::file_size(file), 300'000u);
  fs::remove(photo);
  fs::remove(file);
}

TEST(Printing, ChoosesFonts) {
  LogFont font{.height = -13, .weight = 400, .faceName = "Arial"};
  int points = 10;
  UiScript ui;
  ui.system("font", "");
  EXPECT_FALSE(Font_Choose(font, points));
  ui.system("font", "Liberation Sans,12,bold");
  EXPECT_TRUE(Font_Choose(font, points));
  EXPECT_EQ(font, (LogFont{.height = -16, .weight = 700, .faceName = "Arial"}));  // which Liberation Sans stands in for
  EXPECT_EQ(points, 12);
  ui.system("font", "dialog").key("Alt+S").key("Ctrl+A").type("14").key("Return");  // only the size
  EXPECT_TRUE(Font_Choose(font, points));
  EXPECT_EQ(font, (LogFont{.height = -19, .weight = 700, .faceName = "Arial"}));
}

}  // namespace
