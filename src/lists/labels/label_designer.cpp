#include "lists/labels/label_designer.h"

#include <algorithm>
#include <cmath>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/lists.h"
#include "reports/label_sheets.h"
#include "session/preferences.h"

namespace {
constexpr int form = 136, sizeSlot = 9;
enum : ItemId {
  addButton = 1061,
  firstSize = 2401,
  firstForm = 2404,
  pinFeedButton,
  fieldsItem = 2601,
  surface = 2702,
  // Keys on the label
  nextKey = 9001,
  removeKey,
  leftKey,
  rightKey,
  upKey,
  downKey
};

// In pixels of the surface.
constexpr int perInch = 90, perCharacter = 7, perLine = 15, snapStep = 5, lastLine = 12;
constexpr Point corner{20, 20};  // of the label
constexpr int grip = 5;          // a field dragged from the list is this far left of the mouse, and above it
constexpr Color desk = 0x4C9999, paper = 0xFFFFFF, selectedItem = 0xCCE4F7, unsafe = 0xDDDDDD;
// Printing on address sheets starts a little inside each label's left edge, so not all of its width is left.
constexpr int safeAddressWidth = 210;

bool meet(const Rect& a, const Rect& b) {
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

Rect moved(const Rect& rect, Point by) {
  return {rect.left + by.x, rect.top + by.y, rect.right + by.x, rect.bottom + by.y};
}

LabelItem SnapLabelItem(int field, const Rect& outline) {
  const int left = std::max(0, (outline.left - corner.x + snapStep / 2) / snapStep * snapStep);
  const int line = std::clamp((outline.top - corner.y + perLine / 2) / perLine + 1, 1, lastLine);
  return {field, line, Num_RoundDecimals(static_cast<double>(left) / perInch, 3)};
}

class Designer {
 public:
  Designer(CustomLabelDefinition& label, const FieldCatalogue& fields)
      : label_(label),
        items_(label.items),
        fields_(fields),
        list_(fieldsItem, {{.text = [&fields](const int& id) { return fields[id].displayName(); }}},
              {.doubleClick = addButton}) {
    list_.Show(fields.offered);
    List_EnableDrag(list_, [this](int row) { return outlineOf(list_.Rows()[static_cast<std::size_t>(row)], {}); });
    DlgItem_SetDrawProc(surface, [this](const Rect& all) { draw(all); });
    DlgItem_TrackMouse(surface);
    Dlg_MapKey(Key::Return, addButton, fieldsItem);
    constexpr std::pair<int, ItemId> keys[] = {{Key::Space, nextKey},  {Key::Delete, removeKey}, {Key::Left, leftKey},
                                               {Key::Right, rightKey}, {Key::Up, upKey},         {Key::Down, downKey}};
    for (const auto& [key, hit] : keys) Dlg_MapKey(key, hit, surface);
    show();
    if (!items_.empty()) DlgItem_SelectText(OK);
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
  }

  bool run(const std::function<bool()>& mayCancel) {
    for (;; show()) {
      const ItemId hit = Dlg_Modal();
      if (hit == OK && items_.empty()) WarningBox("No items were dragged to the label so no labels will be printed.");
      if (hit == OK || (hit == Cancel && mayCancel())) return hit == OK && !items_.empty();
      if (hit >= firstSize && hit < firstForm) label_.size = hit - firstSize + 1;
      if (hit == firstForm || hit == pinFeedButton)
        Preferences.LabelFormType = hit == firstForm ? SheetLabels : PinFeedLabels;
      if (hit == addButton && list_.Selected()) addOnFreeLine(*list_.Selected());
      if (hit == surface) acceptMouse(Dlg_Event());
      if (hit >= nextKey) acceptKey(hit);
    }
  }

 private:
  bool isAddressOnSheet() const {
    return label_.size == CustomLabelDefinition::Address && Preferences.LabelFormType == SheetLabels;
  }

  Rect labelRect() const {
    const int width = label_.size == CustomLabelDefinition::Narrow ? 189 : isAddressOnSheet() ? 235 : 315;
    return moved({0, 0, width, label_.size == CustomLabelDefinition::Address ? perInch : 2 * perInch}, corner);
  }

  Rect sizeOf(int field) const {
    const int width = field == FieldId::Comment ? labelRect().width() : fields_[field].width * perCharacter;
    return {0, 0, width, LinesOfLabelField(field) * perLine};
  }
  Rect outlineOf(int field, Point mouse) const { return moved(sizeOf(field), {mouse.x - grip, mouse.y - grip}); }
  Rect rectOf(const LabelItem& item) const {
    const int left = static_cast<int>(std::lround(item.inches * perInch));
    return moved(sizeOf(item.field), {corner.x + left, corner.y + (item.line - 1) * perLine});
  }

  bool hasRoom(const LabelItem& item, const LabelItem* itself = nullptr) const {
    return std::ranges::none_of(
        items_, [&](const LabelItem& other) { return &other != itself && meet(rectOf(other), rectOf(item)); });
  }

  bool mayPlace(int field) const {
    if (!fields_[field].mayShow()) WarningBox("You do not have access to sensitive data.");
    return fields_[field].mayShow() && items_.size() + label_.unseenItems.parts.size() < MaxLabelItems;
  }

  void add(const LabelItem& item) {
    selected_ = items_.size();
    items_.push_back(item);
  }

  void addOnFreeLine(int field) {
    if (!mayPlace(field)) return;
    const Rect label = labelRect();
    for (int left = label.left; left < label.right; left += snapStep)
      for (int top = label.top; top + sizeOf(field).bottom <= label.bottom; top += perLine)
        if (const LabelItem item = SnapLabelItem(field, {left, top}); hasRoom(item)) return add(item);
    WarningBox("The label has no room left for this field.");
  }

  void drop(int field, const Rect& outline) {
    List_SelectRow(list_, -1);
    if (!meet(outline, labelRect()) || !mayPlace(field)) return;
    if (const LabelItem item = SnapLabelItem(field, outline); hasRoom(item)) {
      add(item);
      DlgItem_SelectText(surface);  // its keys move and remove the field
    }
  }

  void moveSelected(const Rect& outline) {
    LabelItem& item = items_[*selected_];
    if (const LabelItem there = SnapLabelItem(item.field, outline); hasRoom(there, &item)) item = there;
  }

  void removeSelected() {
    items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(*selected_));
    selected_.reset();
    dragged_.reset();
  }

  void acceptMouse(const DlgEvent& event) {
    const Point mouse{event.x, event.y};
    if (event.what == DlgEvent::Dropped) {
      const int field = list_.Rows()[static_cast<std::size_t>(event.fromRow)];
      drop(field, outlineOf(field, mouse));
    } else if (event.what == DlgEvent::Hit || event.what == DlgEvent::DoubleClick) {
      press(mouse);
    } else if (dragged_ && (event.what == DlgEvent::Moved || event.what == DlgEvent::Released)) {
      dragged_ = moved(rectOf(items_[*selected_]), {mouse.x - pressed_.x, mouse.y - pressed_.y});
      if (event.what == DlgEvent::Released) release();
    }
  }

  void press(Point mouse) {
    const auto under =
        std::ranges::find_if(items_, [&](const LabelItem& item) { return rectOf(item).contains(mouse); });
    selected_.reset();
    dragged_.reset();
    if (under == items_.end()) return;
    selected_ = static_cast<std::size_t>(under - items_.begin());
    dragged_ = rectOf(*under);
    pressed_ = mouse;
  }

  void release() {
    const Rect outline = *dragged_;
    dragged_.reset();
    if (outline == rectOf(items_[*selected_])) return;
    if (meet(outline, labelRect()))
      moveSelected(outline);
    else
      removeSelected();
  }

  void acceptKey(ItemId key) {
    if (key == nextKey && !items_.empty()) selected_ = selected_ ? (*selected_ + 1) % items_.size() : 0;
    if (key == nextKey || !selected_) return;
    if (key == removeKey) return removeSelected();
    const Point step{((key == rightKey) - (key == leftKey)) * snapStep, ((key == downKey) - (key == upKey)) * perLine};
    const Rect outline = moved(rectOf(items_[*selected_]), step);
    if (meet(outline, labelRect()) || key == leftKey || key == upKey) moveSelected(outline);
  }

  void show() {
    const bool sheetsOnly = label_.size == CustomLabelDefinition::Narrow;
    if (sheetsOnly || Preferences.LabelFormType != PinFeedLabels) Preferences.LabelFormType = SheetLabels;
    Radio_Check(firstSize, label_.size);
    Radio_Check(firstForm, Preferences.LabelFormType);
    DlgItem_Enable(pinFeedButton, !sheetsOnly);
    DlgItem_Enable(addButton, list_.Selected());
    DlgItem_Redraw(surface);
  }

  std::string captionOf(int id) const {
    const bool byName = IsCustomField(id) || id == FieldId::Name || id == FieldId::FullName;
    return byName ? fields_[id].displayName() : fields_[id].heading;
  }

  void draw(const Rect& all) const {
    const Rect label = labelRect();
    Rect_Fill(all, desk);
    Rect_Fill(moved(label, {2, 2}), PenBlack);
    Rect_Fill(label, paper);
    if (isAddressOnSheet()) {
      Rect_Fill({label.left + safeAddressWidth, label.top, label.right, label.bottom}, unsafe);
      Text_Draw(label.left, label.bottom + perLine, "Text on the gray strip may miss the label.");
    }
    Pen_SetWidth(1);
    Draw_Clipped(label, [&] {
      for (std::size_t n = 0; n < items_.size(); ++n) {
        const Rect rect = rectOf(items_[n]);
        if (n == selected_) Rect_Fill(rect, selectedItem);
        Rect_Frame(rect);
        Text_DrawInBox({rect.left + 2, rect.top + 1, rect.right - 1, rect.bottom}, captionOf(items_[n].field));
      }
    });
    Rect_Frame(label);
    Rect_Frame(all);
    Pen_SetColor(PenGray);
    if (dragged_) Rect_Frame(*dragged_);
  }

  const DlgScope dialog_{form};
  CustomLabelDefinition& label_;
  std::vector<LabelItem>& items_;
  const FieldCatalogue& fields_;
  RowList<int> list_;
  std::optional<std::size_t> selected_;
  std::optional<Rect> dragged_;  // the selected item's outline
  Point pressed_;
};
}  // namespace

bool CustomLabelsDesigner(CustomLabelDefinition& label, const FieldCatalogue& fields,
                          const std::function<bool()>& mayCancel) {
  return Designer(label, fields).run(mayCancel);
}
