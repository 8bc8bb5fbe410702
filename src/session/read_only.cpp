#include "session/read_only.h"

#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/text.h"

void ReadOnly_Show(ItemId mark, std::string why, const std::string& name) {
  DlgItem_Show(mark, !why.empty());
  DlgItem_SetDrawProc(mark, [name, rest = why.substr(name.size())](const Rect& r) {
    constexpr Color red = 0xB00020;
    constexpr const char* text = "READ-ONLY";
    if (rest.empty()) return;
    Text_SetFontSet("Arial", 90);
    Text_SetFace(Bold);
    Text_SetColor(red);
    Text_Draw(2, 3, text);
    const int after = Text_PixelWidth(text) + 10;
    Text_SetFace(Plain);
    const int room = r.width() - after;
    Text_Draw(after, 3, Text_TruncateToWidth(room - Text_PixelWidth(rest), name) + Text_TruncateToWidth(room, rest));
  });
  DlgItem_Redraw(mark);
}

std::string ReadOnly_ByRight(Right right, const char* data) {
  return MayChange(right) ? "" : Fmt("You may not change %s.", data);
}
