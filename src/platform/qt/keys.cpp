#include "platform/qt/keys.h"

#include <algorithm>

int Key_CodeOf(const QKeyEvent& e) {
  static const std::unordered_map<int, int> codes = {{Qt::Key_Backspace, Key::Backspace},
                                                     {Qt::Key_Tab, Key::Tab},
                                                     {Qt::Key_Backtab, Key::BackTab},
                                                     {Qt::Key_Return, Key::Return},
                                                     {Qt::Key_Enter, Key::Return},
                                                     {Qt::Key_Escape, Key::Escape},
                                                     {Qt::Key_Space, Key::Space},
                                                     {Qt::Key_PageUp, Key::PageUp},
                                                     {Qt::Key_PageDown, Key::PageDown},
                                                     {Qt::Key_End, Key::End},
                                                     {Qt::Key_Home, Key::Home},
                                                     {Qt::Key_Left, Key::Left},
                                                     {Qt::Key_Up, Key::Up},
                                                     {Qt::Key_Right, Key::Right},
                                                     {Qt::Key_Down, Key::Down},
                                                     {Qt::Key_Delete, Key::Delete}};
  const auto it = codes.find(e.key());
  const int code = it != codes.end() ? it->second : Key_IsLetter(e) ? e.key() : 0;
  return code && (e.modifiers() & Qt::ControlModifier) ? code + Key::Ctrl : code;
}

bool Key_IsLetter(const QKeyEvent& e) {
  return (e.key() >= Qt::Key_A && e.key() <= Qt::Key_Z) || (e.key() >= Qt::Key_0 && e.key() <= Qt::Key_9);
}

bool Key_IsMnemonic(const QKeyEvent& e) {
  return (e.modifiers() & (Qt::AltModifier | Qt::ControlModifier)) == Qt::AltModifier && !e.text().isEmpty() &&
         e.text()[0].isPrint() && !e.text()[0].isDigit();
}

void Key_Press(QAbstractButton& button) {
  if (button.isCheckable()) button.setFocus();
  button.click();  // Qt would do so a tenth of a second later, after the next keys
}

bool Key_IsText(const QKeyEvent& e) {
  return !e.text().isEmpty() && e.text()[0].isPrint() && !Key_IsMnemonic(e) &&
         (e.modifiers() & (Qt::AltModifier | Qt::ControlModifier)) != Qt::ControlModifier;
}

bool Key_LeadsOut(const QKeyEvent& e) {
  return e.key() == Qt::Key_Tab || e.key() == Qt::Key_Backtab || Key_IsMnemonic(e);
}

bool Key_LeadsTo(const QWidget* field, const QKeyEvent& e) {
  const auto labels = field->window()->findChildren<QLabel*>();
  return Key_IsMnemonic(e) && std::ranges::any_of(labels, [&](const QLabel* label) {
           return label->buddy() == field && QKeySequence::mnemonic(label->text()) == QKeySequence(Qt::ALT | e.key());
         });
}
