#include "platform/qt/ui.h"

namespace {

// A test's answer: "Times New Roman,12,bold,italic"; "dialog" opens the real one.
QFont Played(const QStringList& answer) {
  QFont font(answer[0], answer.value(1).toInt());
  font.setBold(answer.contains("bold"));
  font.setItalic(answer.contains("italic"));
  font.setUnderline(answer.contains("underline"));
  return font;
}

// The dialog lists only installed faces: a missing one is shown as the one that it is printed in.
QString Installed(const QString& face) {
  for (const QString& family : QStringList{face} + QFont::substitutes(face) + QFont::substitutes("Arial"))
    if (QFontDatabase::families().contains(family, Qt::CaseInsensitive)) return QFontInfo(QFont(family)).family();
  return face;
}

std::optional<QFont> Ask(const QFont& before) {
  if (driver)
    if (const std::string answer = driver->System("font", S(before.family())); answer != "dialog")
      return answer.empty() ? std::nullopt : std::optional(Played(Q(answer).split(',')));
  QFontDialog dialog(before);
  return Show(dialog) == QDialog::Accepted ? std::optional(dialog.selectedFont()) : std::nullopt;
}

}  // namespace

bool Font_Choose(LogFont& font, int& points) {
  App();
  const QString face = Installed(Q(font.faceName.view()));
  QFont before(face, std::max(points, 1));
  before.setWeight(font.weight >= 600 ? QFont::Bold : QFont::Normal);
  before.setItalic(font.italic);
  before.setUnderline(font.underline);
  before.setStrikeOut(font.strikeOut);
  const auto chosen = Ask(before);
  if (!chosen) return false;
  if (chosen->family() != face) font.faceName = S(chosen->family());
  if (chosen->pointSize() != before.pointSize()) {
    points = chosen->pointSize();
    font.height = -(points * 96 + 36) / 72;  // of the characters, at the screen's resolution
  }
  if (chosen->weight() != before.weight()) font.weight = chosen->weight();
  font.italic = chosen->italic();
  font.underline = chosen->underline();
  font.strikeOut = chosen->strikeOut();
  return true;
}
