// The Print Preview window: all pages one below the other, at the size that they have on paper.
#include <cmath>

#include "platform/dialogs.h"
#include "platform/drawing.h"
#include "platform/qt/print.h"

namespace {

enum : ItemId { pageArea = 2701, caption = 2702, across = 2800, down = 2801 };
enum : ItemId { end = 551, home, pageDown, pageUp, lineDown, lineUp, toLeft, toRight };  // hits of keys
constexpr std::pair<int, ItemId> keys[] = {{Key::End, end},       {Key::Home, home},     {Key::PageDown, pageDown},
                                           {Key::PageUp, pageUp}, {Key::Down, lineDown}, {Key::Up, lineUp},
                                           {Key::Left, toLeft},   {Key::Right, toRight}};
constexpr double scale = 96. / 600;
constexpr int step = 16;  // of the scroll bars: a sixth of an inch
constexpr int arrowSteps = 3;
constexpr int border = 8;  // around the paper

class Preview : public QObject {
 public:
  Preview(const Document& document, Dialog window) : pages_(document.pages), window_(*window) {
    const double margins = 2 * document.setup.margin;
    const auto [width, height] = document.setup.landscape ? std::pair(document.setup.height, document.setup.width)
                                                          : std::pair(document.setup.width, document.setup.height);
    width_ = static_cast<int>(std::lround((width - margins) * 96));
    pageHeight_ = (height - margins) * 96;
    DlgItem_SetDrawProc(pageArea, [this](const Rect& area) { Draw(area); });
    Item(pageArea)->installEventFilter(this);
    for (const ItemId bar : {across, down}) ScrollBar_SetProc(bar, [this](int, int) { Moved(); });
  }

  void FillScreen() {
    const QRect room = window_.screen()->availableGeometry().adjusted(10, 10, -10, -10);
    window_.setGeometry(room.adjusted(0, window_.style()->pixelMetric(QStyle::PM_TitleBarHeight), 0, 0));
  }

  void Scroll(ItemId hit) {
    switch (hit) {
      case end: return ScrollBy(down, Height() / step + 1);
      case home: return ScrollBy(down, -ScrollBar_GetPos(down));
      case pageDown: return ScrollBy(down, pageStep_);
      case pageUp: return ScrollBy(down, -pageStep_);
      case lineDown: return ScrollBy(down, arrowSteps);
      case lineUp: return ScrollBy(down, -arrowSteps);
      case toLeft: return ScrollBy(across, -arrowSteps);
      case toRight: return ScrollBy(across, arrowSteps);
    }
  }

  void Moved() {
    const int page = static_cast<int>(ScrollBar_GetPos(down) * step / pageHeight_) + 1;
    DlgItem_SetText(caption, Fmt("Page: %d / %d", page, static_cast<int>(pages_.size())));
    DlgItem_Redraw(pageArea);
  }

  void Draw(const Rect& area) const {
    const QPalette colors = window_.palette();
    Rect_Fill(area, colors.color(QPalette::Dark).rgb() & 0xFFFFFF);
    const int x = std::max(border, (area.width() - width_) / 2) - ScrollBar_GetPos(across) * step;
    const int y = border - ScrollBar_GetPos(down) * step;
    Rect_Fill({x - 2, y - 2, x + width_ + 2, y + Height() + 2}, colors.color(QPalette::Shadow).rgb() & 0xFFFFFF);
    Rect_Fill({x, y, x + width_, y + Height()}, 0xFFFFFF);
    const int first = std::max(0, static_cast<int>(-y / pageHeight_));
    for (int n = first; n < static_cast<int>(pages_.size()) && y + n * pageHeight_ < area.bottom; ++n) {
      const int top = y + static_cast<int>(n * pageHeight_);
      if (n > 0) {  // where one sheet ends
        Pen_Move(x, top);
        Pen_Line(x + width_ - 1, top);
      }
      Drawing_Now().page->items.emplace_back(DrawnPage{{x, top}, scale, &pages_[n]});
    }
    Rect_Frame(area);
  }

 private:
  bool eventFilter(QObject* area, QEvent* e) override {
    const PortScope on(&window_);
    if (e->type() == QEvent::Resize) Fit();
    if (e->type() == QEvent::Wheel) QCoreApplication::sendEvent(Item(down), e);
    return QObject::eventFilter(area, e);
  }

  void ScrollBy(ItemId item, int steps) {
    const auto* bar = ItemAs<QScrollBar>(item);
    ScrollBar_Set(item, bar->value() + steps, 0, bar->maximum(), bar->pageStep());
    Moved();
  }

  void Fit() {
    const QSize area = Item(pageArea)->size();
    const auto hidden = [](int whole, int shown) {
      return std::max(0, (whole + 2 * border + step - 1) / step - shown / step);
    };
    pageStep_ = std::max(1, area.height() / step - 1);
    ScrollBar_Set(across, ScrollBar_GetPos(across), 0, hidden(width_, area.width()), 10);
    ScrollBar_Set(down, ScrollBar_GetPos(down), 0, hidden(Height(), area.height()), pageStep_);
    Moved();
  }

  int Height() const { return static_cast<int>(std::lround(pages_.size() * pageHeight_)); }

  const std::vector<Page>& pages_;
  DlgWindow& window_;
  int width_ = 0, pageStep_ = 1;
  double pageHeight_ = 1;
};

}  // namespace

bool PrintPreview_Show(const Document& document, std::string_view title, std::string_view button) {
  DlgScope dlg(218);
  if (!title.empty()) Win_SetTitle(dlg, title);
  if (!button.empty()) DlgItem_SetText(OK, button);
  Preview preview(document, dlg);
  for (const auto& [key, hit] : keys) Dlg_MapKey(key, hit);
  Win_Show(dlg);
  preview.FillScreen();
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == OK || hit == Cancel) return hit == OK;
    preview.Scroll(hit);
  }
}
