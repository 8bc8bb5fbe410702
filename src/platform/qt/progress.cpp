#include "platform/progress.h"

#include <algorithm>

#include "platform/qt/input.h"

namespace {
enum : ItemId { bar = 2250, line = 2503, stop = Cancel };
}

struct Progress::Window {
  Dialog before = Port();
  DlgScope scope{208};
  PortScope port{before};  // the job's item calls mean its own window
  bool stopped = false;
  QDeadlineTimer nextPicture;  // the bar paints itself right away, which takes longer than many steps
};

Progress::Progress(std::string_view text, int maximum, bool canStop) {
  if (maximum <= 0) return;  // nothing will happen
  window_ = std::make_unique<Window>();
  const PortScope on(window_->scope);
  ItemAs<QProgressBar>(bar)->setRange(0, maximum);
  DlgItem_SetText(line, text);
  DlgItem_Show(stop, canStop);
  Win_Show(window_->scope);
  const QDeadlineTimer due(200);
  do Deliver();  // the job may take long before it reports
  while (!Port()->windowHandle()->isExposed() && !due.hasExpired());
}

Progress::~Progress() = default;

bool Progress::Set(int position, std::string_view text) {
  if (!window_) return true;
  const PortScope on(window_->scope);
  constexpr int betweenPictures = 50;  // milliseconds
  auto* shown = ItemAs<QProgressBar>(bar);
  if (window_->nextPicture.hasExpired() || !text.empty() || position >= shown->maximum()) {
    shown->setValue(position);
    window_->nextPicture.setRemainingTime(betweenPictures);
  }
  if (!text.empty()) DlgItem_SetText(line, text);
  Poll();
  if (window_->stopped) return false;
  const auto& queue = Port()->queue;
  window_->stopped =
      std::ranges::any_of(queue, [](auto& e) { return e.item == stop; }) && Port()->Item(stop)->isVisible();
  if (window_->stopped) Input_Discard();  // what was typed ahead assumed that the job would finish
  return !window_->stopped;
}
