#include "reports/label_sheets.h"

#include <cmath>

#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/lists.h"
#include "session/preferences.h"

namespace {
constexpr ItemId labels = 1201, forms = 2501, firstForm = 2401, prompt = 2502;

// A list whose cells stand for the labels of a sheet, with the first one selected.
CellList LabelGrid(const LabelSheet& sheet) {
  const auto box = [](const CellDraw& cell) { Rect_Frame({2, 2, cell.rect.right - 2, cell.rect.bottom - 2}); };
  CellList grid(labels, box, {}, sheet.columns);
  List_AddRows(grid, sheet.rows);
  List_SetRowHeight(grid, 0);
  List_SelectCell(grid, {0, 0});
  return grid;
}

int PositionIn(const CellList& grid, const LabelSheet& sheet) {
  const ListCell cell = List_SelectedCell(grid);
  return cell.row * sheet.columns + cell.col + 1;
}
}  // namespace

void LabelSheet_Run(const LabelSheet& sheet, int start, int count,
                    const std::function<void(int n, const Rect&)>& draw) {
  const int firstLine = PrintJob.topMargin + PrintJob.ascent;
  const auto across = [](double inches) { return static_cast<int>(std::lround(inches * PrintJob.pixelsPerInchX)); };
  const auto down = [](double inches) { return static_cast<int>(std::lround(inches * PrintJob.pixelsPerInchY)); };
  for (int n = 0; n < count; ++n) {
    const int place = (start - 1 + n) % (sheet.columns * sheet.rows);
    if (n > 0 && place == 0) ReportLine_Next();
    const int left = across(sheet.left + place % sheet.columns * sheet.width);
    const int top = firstLine + down(sheet.top + place / sheet.columns * sheet.height);
    ReportPage_Keep();  // an empty label takes up its space, too
    PrintJob.lineY = top;
    draw(n, {left, top, left + across(sheet.width), top + down(sheet.height)});
  }
}

LabelSheet LabelSheet_FromPaperEdge(LabelSheet sheet) {
  constexpr double aboveFirstLine = 0.09;
  const int firstLine = PrintJob.topMargin + PrintJob.ascent;
  sheet.left += PrintJob.pageRect.left / PrintJob.pixelsPerInchX;
  sheet.top = (Preferences.LabelTopMargin - 1) / 1000. + aboveFirstLine +
              (PrintJob.pageRect.top - firstLine) / PrintJob.pixelsPerInchY;
  return sheet;
}

void PinFeedLabels_Run(int count, const std::function<void(int n, const Rect&)>& draw) {
  for (int n = 0; n < count; ++n) {
    if (n > 0) ReportLine_Next();
    ReportPage_Keep();
    draw(n, {PrintJob.textLeft, PrintJob.lineY, PrintJob.pageWidth, PrintJob.pageHeight});
  }
}

PageSetup LabelPageSetup(LabelForm form, const LabelSheet& sheet, int bodyPoints) {
  if (form != PinFeedLabels) return {.narrow = true, .bodyPoints = bodyPoints};
  return {.height = sheet.height, .margin = 0, .narrow = true, .bodyPoints = bodyPoints};
}

std::optional<int> PickLabelStartPosition(const LabelSheet& sheet) {
  const DlgScope dlg(237);
  const CellList grid = LabelGrid(sheet);
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == OK) return PositionIn(grid, sheet);
    if (hit == Cancel) return {};
  }
}

std::optional<int> PickFormType(const LabelSheet& sheet, LabelForm& form, bool allowTypeChoice) {
  const DlgScope dlg(177);
  const CellList grid = LabelGrid(sheet);
  const auto show = [&] {
    Radio_Check(firstForm, form);
    DlgItem_Show(prompt, form == SheetLabels);
    DlgItem_Show(labels, form == SheetLabels);
  };
  DlgItem_Show(forms, allowTypeChoice || form == PinFeedLabels);
  show();
  Win_Show(dlg);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == OK) return form == SheetLabels ? PositionIn(grid, sheet) : 1;
    if (hit == Cancel) return {};
    if (hit != firstForm && hit != firstForm + 1) continue;
    form = hit == firstForm ? SheetLabels : PinFeedLabels;
    show();
  }
}
