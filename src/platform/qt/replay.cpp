// Paints what was drawn: on the screen, scaled in the preview, on paper and into files.
#include "platform/qt/fonts.h"

Page Record(const std::function<void()>& draw) {
  Page page;
  const DrawingScope on{Drawing(96, &page)};
  draw();
  return page;
}

namespace {

// Fills whole dots of the screen, at least one each way: lines of the same width look alike everywhere.
void Fill(QPainter& g, const QRectF& rect, Color color) {
  const QTransform onDevice = g.deviceTransform();
  if (onDevice.m11() >= 1 && onDevice.m22() >= 1) return g.fillRect(rect, QColor(color));
  const QRectF dots = onDevice.mapRect(rect);
  const QRectF whole(std::floor(dots.x()), std::floor(dots.y()), std::max(1., std::round(dots.width())),
                     std::max(1., std::round(dots.height())));
  g.fillRect(onDevice.inverted().mapRect(whole), QColor(color));
}

void Paint(QPainter& g, const DrawnText& drawn) {
  static std::vector<quint32> glyphs;
  static std::vector<QPointF> places;
  const MeasuredFont& font = Font_Of(drawn.font);
  glyphs.clear();
  places.clear();
  std::int64_t x = 0;
  bool complete = true;
  for (const char c : drawn.text) {
    const auto character = static_cast<unsigned char>(c);
    complete &= font.glyphs[character] != 0;
    glyphs.push_back(font.glyphs[character]);
    places.emplace_back(static_cast<double>(x) / 64, 0);
    x += font.advances[character];
  }
  const QPointF start(drawn.place.left, drawn.place.top + font.metrics.ascent);
  g.setPen(QColor(drawn.color));
  if (!complete) {  // Qt takes the missing characters from other fonts
    g.setFont(font.font);
    g.drawText(start, Q(drawn.text));
    return;
  }
  QGlyphRun run;  // spares Qt the search for glyphs and their positions, most of the work of drawing a text
  run.setRawFont(font.raw);
  run.setRawData(glyphs.data(), places.data(), static_cast<int>(glyphs.size()));
  g.drawGlyphRun(start, run);
  const double thick = font.raw.lineThickness();  // Qt's own lines are misplaced when the painter is scaled
  const auto line = [&](double above) {
    Fill(g, QRectF(start.x(), start.y() - above, static_cast<double>(x) / 64, thick), drawn.color);
  };
  if (font.look.underline) line(-font.raw.underlinePosition());
  if (font.look.strikeOut) line(font.raw.xHeight() / 2);
}

void Paint(QPainter& g, const DrawnLine& line) {
  const auto [from, to] = std::pair(line.from, line.to);
  const int w = line.width;
  if (from.x == to.x || from.y == to.y)
    return Fill(g,
                QRectF(std::min(from.x, to.x) - w / 2, std::min(from.y, to.y) - w / 2, std::abs(to.x - from.x) + w,
                       std::abs(to.y - from.y) + w),
                line.color);
  g.setPen(QPen(QColor(line.color), w, Qt::SolidLine, Qt::RoundCap));
  g.setRenderHint(QPainter::Antialiasing);
  g.drawLine(from.x, from.y, to.x, to.y);
  g.setRenderHint(QPainter::Antialiasing, false);
}

void Paint(QPainter& g, const DrawnArea& area) {
  const QRectF r(area.rect.left, area.rect.top, area.rect.width(), area.rect.height());
  if (area.frame == 0) return Fill(g, r, area.color);
  const double w = area.frame;
  for (const QRectF& side : {QRectF(r.left(), r.top(), r.width(), w), QRectF(r.left(), r.bottom() - w, r.width(), w),
                             QRectF(r.left(), r.top(), w, r.height()), QRectF(r.right() - w, r.top(), w, r.height())})
    Fill(g, side, area.color);
}

// Photographs are scaled down to what can be seen. Qt itself refuses files that would need too much memory.
QImage Read(const QString& path, QSize most) {
  QImageReader reader(path);
  reader.setAutoTransform(true);
  if (reader.transformation() & QImageIOHandler::TransformationRotate90) most.transpose();
  if (const QSize size = reader.size(); size.width() > most.width() || size.height() > most.height())
    reader.setScaledSize(size.scaled(most, Qt::KeepAspectRatio).expandedTo({1, 1}));
  return reader.read();
}

// A page may show one picture often, and a report hundreds: the last ones are kept.
QImage Picture(std::string_view name, QSize most) {
  static QCache<QString, QImage> pictures(100'000);  // kB
  const QFileInfo file(name.find('/') == name.npos ? ":/pictures/" + Q(name)
                                                   : QFile::decodeName(QByteArray(name.data(), name.size())));
  const QString key = QString("%1 %2x%3 %4 %5")
                          .arg(file.filePath())
                          .arg(most.width())
                          .arg(most.height())
                          .arg(file.lastModified().toMSecsSinceEpoch())
                          .arg(file.size());
  if (const QImage* known = pictures.object(key)) return *known;
  const QImage picture = file.exists() ? Read(file.filePath(), most) : QImage();
  pictures.insert(key, std::make_unique<QImage>(picture).release(), picture.sizeInBytes() / 1000 + 1);
  return picture;
}

void Paint(QPainter& g, const DrawnImage& drawn) {
  const QRectF place(drawn.rect.left, drawn.rect.top, drawn.rect.width(), drawn.rect.height());
  const QSizeF dots = g.deviceTransform().mapRect(place).size() / (g.device()->logicalDpiX() > 300 ? 2 : 1);
  const QImage picture = Picture(drawn.name, dots.toSize().expandedTo({1, 1}));
  if (picture.isNull()) return;
  g.setRenderHint(QPainter::SmoothPixmapTransform);
  g.drawImage(QRectF(place.topLeft(), QSizeF(picture.size()).scaled(place.size(), Qt::KeepAspectRatio)), picture);
}

void Paint(QPainter& g, const DrawnClip& clip) {
  if (clip.end) return g.restore();
  g.save();
  g.setClipRect(clip.rect.left, clip.rect.top, clip.rect.width(), clip.rect.height(), Qt::IntersectClip);
}

void Paint(QPainter& g, const DrawnPage& drawn) {
  g.save();
  g.translate(drawn.at.x, drawn.at.y);
  g.scale(drawn.scale, drawn.scale);
  Replay(*drawn.page, g);
  g.restore();
}

}  // namespace

void Replay(const Page& page, QPainter& g) {
  for (const auto& item : page.items) std::visit([&](const auto& drawn) { Paint(g, drawn); }, item);
}

QColor ScreenColor(Color color, const QPalette& desktop) {
  if (color == 0) return desktop.color(QPalette::Text);
  constexpr int readable = 170;
  const QColor own(color);
  if (desktop.color(QPalette::Base).lightness() >= 128 || own.lightness() >= readable) return own;
  return QColor::fromHsl(std::max(own.hslHue(), 0), own.hslSaturation(), std::max(readable, 255 - own.lightness()));
}

void ReplayOnScreen(Page page, QSize area, const QPalette& desktop, QPainter& g) {
  const auto* ground = page.items.empty() ? nullptr : std::get_if<DrawnArea>(&page.items.front());
  const bool hasGround =
      ground && !ground->frame && ground->rect.width() >= area.width() && ground->rect.height() >= area.height();
  const auto adapt = [&](auto& drawn) {
    if constexpr (requires { drawn.color; }) drawn.color = ScreenColor(drawn.color, desktop).rgb() & 0xFFFFFF;
  };
  if (!hasGround)
    for (auto& item : page.items) std::visit(adapt, item);
  Replay(page, g);
}

Point Image_Size(std::string_view name) {
  const QSize size = Picture(name, {3000, 3000}).size();
  return {size.width(), size.height()};
}
