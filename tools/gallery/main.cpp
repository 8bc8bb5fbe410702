// Draws every form of the program into PNG files to look at, and names the faults that can be found automatically.
#include <algorithm>
#include <cstdio>
#include <exception>

#include "gallery.h"
#include "platform/text.h"

namespace {
constexpr QSize cell(480, 400);  // of the sheet of all pictures
constexpr int columns = 4, rows = 6, gap = 16, title = 16;

struct Picture {
  std::string name;
  QImage image;
};

// The window with its title, which the platform "offscreen" does not draw.
QImage Grab(DlgWindow& window) {
  const QImage inside = window.grab().toImage();
  const qreal scale = inside.devicePixelRatio();
  const int bar = window.fontMetrics().height() + 10, width = window.width();
  QImage image(QSize(width + 2, window.height() + bar + 1) * scale, QImage::Format_RGB32);
  image.setDevicePixelRatio(scale);
  image.fill(QColor(0x506070));
  QPainter g(&image);
  g.setPen(Qt::white);
  g.setFont(window.font());
  g.drawText(QRect(8, 0, width - 8, bar), Qt::AlignVCenter, window.windowTitle());
  g.drawImage(QPoint(1, bar), inside);
  return image;
}

std::vector<Picture> Draw(int form, const Variant& variant) {  // one for each pane of a tab control
  const DlgScope dialog(form);
  DlgWindow& window = *dialog;
  const auto lists = FillItems(window);
  variant.arrange();
  for (auto* layout : window.findChildren<QLayout*>()) layout->invalidate();
  window.resize(window.NaturalSize());  // Win_Show would keep it to the screen
  window.show();
  std::vector<Picture> pictures;
  auto* tabs = window.findChild<QTabWidget*>();
  for (int pane = 0; pane < (tabs ? tabs->count() : 1); ++pane) {
    if (tabs && !tabs->isTabVisible(pane)) continue;
    if (tabs) tabs->setCurrentIndex(pane);
    Deliver();
    pictures.push_back({tabs ? Fmt("%s-%d", variant.name.c_str(), pane + 1) : variant.name, Grab(window)});
    for (const std::string& fault : FindFaults(window))
      std::printf("%s: %s\n", pictures.back().name.c_str(), fault.c_str());
  }
  return pictures;
}

QImage Small(const QImage& image, QSize room) {
  const QSize size = image.size() / image.devicePixelRatio();
  QImage small = image.scaled(size.scaled(room, Qt::KeepAspectRatio).boundedTo(size), Qt::IgnoreAspectRatio,
                              Qt::SmoothTransformation);
  small.setDevicePixelRatio(1);
  return small;
}

QImage Sheet(std::span<const Picture> pictures) {
  const int count = static_cast<int>(pictures.size()), across = std::min(count, columns);
  QImage sheet(across * (cell.width() + gap) + gap, (count + columns - 1) / columns * (cell.height() + gap) + gap,
               QImage::Format_RGB32);
  sheet.fill(Qt::white);
  QPainter g(&sheet);
  for (int n = 0; n < count; ++n) {
    const QPoint at(gap + n % columns * (cell.width() + gap), gap + n / columns * (cell.height() + gap));
    g.drawText(at + QPoint(0, g.fontMetrics().ascent()), Q(pictures[n].name));
    g.drawImage(at + QPoint(0, title), pictures[n].image);
  }
  return sheet;
}

void Save(const QImage& image, const QDir& folder, const std::string& name) {
  const QString path = folder.filePath(Q(name + ".png"));
  if (!image.save(path)) throw std::runtime_error(S(path) + " can't be written.");
}

void OnQtMessage(QtMsgType, const QMessageLogContext&, const QString& text) {
  if (!text.startsWith("This plugin does not support")) std::puts(qPrintable(text));
}

void Run(const QDir& folder, std::vector<int> forms) {  // none: all
  if (!folder.mkpath(".")) throw std::runtime_error(S(folder.path()) + " can't be made.");
  if (forms.empty())
    for (const QString& name : QDir(":/dialogs").entryList()) forms.push_back(name.section('.', 0, 0).toInt());
  std::ranges::sort(forms);
  std::vector<Picture> pictures;
  for (const int form : forms) {
    std::vector<Picture> drawn;
    try {
      for (const Variant& variant : VariantsOf(form)) std::ranges::move(Draw(form, variant), std::back_inserter(drawn));
    } catch (const std::exception& e) { std::printf("%d: %s\n", form, e.what()); }
    for (const auto& [name, image] : drawn) {
      Save(image, folder, name);
      pictures.push_back({name, Small(image, cell - QSize(0, title))});
    }
  }
  constexpr std::size_t page = columns * rows;
  for (std::size_t from = 0; from < pictures.size(); from += page)
    Save(Sheet(std::span(pictures).subspan(from, std::min(page, pictures.size() - from))), folder,
         from ? Fmt("all-%d", static_cast<int>(from / page + 1)) : "all");
  std::printf("%d forms, %d pictures in %s\n", static_cast<int>(forms.size()), static_cast<int>(pictures.size()),
              S(folder.path()).c_str());
}
}  // namespace

int main(int argc, char** argv) {
  if (argc < 2 || *argv[1] == '-') {
    std::puts(
        "qel-gallery FOLDER [FORM...]\n\nDraws the dialog forms with these numbers, or all, into FOLDER, and all "
        "together into all.png.\n"
        "Names the forms in which a text is cut off, items overlap or a field has no name for screen readers.");
    return 2;
  }
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  try {
    App();
    qInstallMessageHandler(OnQtMessage);
    std::vector<int> forms;
    for (int n = 2; n < argc; ++n) forms.push_back(Num_FromText(argv[n]));
    Run(QDir(argv[1]), forms);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
