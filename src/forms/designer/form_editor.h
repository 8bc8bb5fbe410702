#pragma once
// The rules of the form designers: selecting, moving, copying and grouping items. The window passes on mouse, keys and
// commands, and draws what stands here.
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "forms/form_items.h"

enum class Edge { Top, Bottom, Left, Right };

struct ItemStyle {  // of new items
  LogFont font{.faceName = "Arial"};
  int pointSize = 9, alignment = AlignedDefault;
};

class FormEditor {
 public:
  explicit FormEditor(Form&);
  ItemStyle style;
  const Form& form() const { return form_; }

  // New items take the lowest free slots; selectNew then selects them. Without room nothing is added.
  int add(FormItem);                         // its slot, or -1
  int add(const FormChoice&, Rect at);       // a single item in the current style
  FormItem styled(int kind, Rect at) const;  // such an item, to be completed and added
  // Several items, placed from `corner`, as far as there is room. Of a group only the box is selected afterwards.
  void addAll(Point corner, std::span<const FormItem>);
  void selectNew();
  int newGroup() const;                          // its id
  const FormItem* boxAround(const Rect&) const;  // the first group's box that holds it; null: none
  void setMailingLabel(bool);
  bool hasMailingLabel() const;
  void setPaper(int orientation, int size);  // the mailing label stays on it

  // The mouse. Held Shift adds to the selection, Alt sends the item to the back.
  void press(Point, bool shift, bool alt);
  bool dragging() const { return drag_.has_value(); }
  Rect drag(Point);  // the outline to show
  // An item dropped outside the visible part of the surface is deleted. False: a group holds its items together.
  bool release(Point, const Rect& visible);

  // What happens to the selected items.
  std::span<const int> selected() const { return selected_; }  // slots, rising
  const FormItem& firstSelected() const { return item(selected_.front()); }
  bool isSelected(int slot) const;
  void selectAll();
  void clearSelection() { selected_.clear(); }
  bool move(int dx, int dy);   // false: refused, as for release
  void align(Edge);            // to the first one
  bool duplicate(bool right);  // to the right, else below. False: not all of them found room
  void remove();
  void fitText();                            // as wide as their words
  void setText(std::string_view);            // of the only one
  void setFont(const LogFont&, int points);  // and alignment: not of lines and rectangles
  void setAlignment(int);
  void setFrame(int);
  void change(const std::function<void(FormItem&)>&);

 private:
  struct Drag {
    enum What { Band, Move, Resize } what;
    int slot;
    Point from;
    Rect rect;  // of the item that was pressed
  };
  FormItem& item(int slot) { return form_.items[static_cast<std::size_t>(slot)]; }
  const FormItem& item(int slot) const { return form_.items[static_cast<std::size_t>(slot)]; }
  bool isGroup(const FormItem& i) const { return i.kind >= 0 && i.kind == form_.type.group; }
  bool isShape(const FormItem& i) const { return i.kind == form_.type.line || i.kind == form_.type.rectangle; }
  int hit(Point) const;
  void toggle(int slot);
  void sendToBack(int slot);
  void selectBand(const Rect&);
  std::optional<std::vector<int>> movable(int dx, int dy) const;

  Form& form_;
  std::vector<int> selected_, new_;
  std::optional<Drag> drag_;
};
