#include <QPdfWriter>

#include "platform/files.h"
#include "platform/qt/print.h"

QPageLayout PageLayout_Of(const PageSetup& setup) {
  return {QPageSize(QSizeF(setup.width, setup.height), QPageSize::Inch),
          setup.landscape ? QPageLayout::Landscape : QPageLayout::Portrait, QMarginsF()};
}

QByteArray Document_Pdf(const Document& document, int first, int last, const std::function<bool()>& goOn) {
  QByteArray bytes;
  QBuffer buffer(&bytes);
  buffer.open(QIODevice::WriteOnly);
  const PageSetup& setup = document.setup;
  QPdfWriter pdf(&buffer);
  pdf.setResolution(600);
  pdf.setPageLayout(PageLayout_Of(setup));
  QPainter painter;
  for (int n = std::max(first, 1); n <= last && n <= static_cast<int>(document.pages.size()); ++n) {
    if (goOn && !goOn()) {
      painter.end();
      return QByteArray();
    }
    if (!(painter.isActive() ? pdf.newPage() : painter.begin(&pdf))) return {};
    painter.resetTransform();
    painter.translate(setup.margin * 600, setup.margin * 600);
    Replay(document.pages[n - 1], painter);
  }
  return painter.isActive() && painter.end() ? bytes : QByteArray();
}

bool Document_WritePdf(const Document& document, const std::filesystem::path& file, int first, int last) {
  const QByteArray pdf = Document_Pdf(document, first, last);
  return !pdf.isEmpty() && File_Replace(file, {pdf.data(), static_cast<std::size_t>(pdf.size())}) == noErr;
}
