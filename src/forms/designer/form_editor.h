#pragma once
// The rules of the form designers: selecting, moving, copying and grouping items. The window passes on mouse, keys and
// commands, and draws what is kept here.
#include <functional>
#include <optional>
#include <set>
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

  // New items take the lowest free slots; selectNew() then selects them. If there is no room, nothing is added.
  int add(FormItem);                         // its slot, or -1
  int add(const FormChoice&, Rect at);       // a single item in the current style
  FormItem styled(int kind, Rect at) const;  // such an item, to be completed and added
  // Adds items, placed from `corner`, as far as there is room. Of a group, selectNew() selects only the box.
  void addAll(Point corner, std::span<const FormItem>);
  void selectNew();
  int newGroup() const;                          // its id
  const FormItem* boxAround(const Rect&) const;  // the first group's box that holds it; null: none
  void setMailingLabel(bool);
  bool hasMailingLabel() const;
  void setPaper(int orientation, int size);  // the mailing label stays on it

  // The mouse. Shift adds to the selection, Alt sends the item to the back.
  void press(Point, bool shift, bool alt);
  bool dragging() const { return drag_.has_value(); }
  void cancelDrag() { drag_.reset(); }
  Rect drag(Point);  // the outline to show
  // An item dropped off the paper is deleted; a box, with its whole table. False: refused, because a group keeps its
  // items together.
  bool release(Point);

  // What happens to the selected items.
  std::span<const int> selected() const { return selected_; }  // slots, ascending
  const FormItem& firstSelected() const { return item(selected_.front()); }
  bool isSelected(int slot) const;
  void selectAll();
  void clearSelection() { select({}); }
  bool move(int dx, int dy);   // false: refused, as in release()
  bool nudge(int dx, int dy);  // the same by arrow key, often many in a row
  void align(Edge);            // to the one that was clicked first
  // To the right or below; a box with its table. False: there was too little room, or nothing comes next for an item.
  bool duplicate(bool right);
  void remove();
  void sendToBack();                         // behind all others
  void fitText();                            // as wide as their words
  void setText(std::string_view);            // of the only selected item; a new text widens to fit its line
  const FormItem* firstStyled() const;       // among the selected; null: lines and rectangles have no font or alignment
  void setFont(const LogFont&, int points);  // changes only what differs from the first one's
  void setAlignment(int);
  void setFrame(int);
  void change(const std::function<void(FormItem&)>&);
  void changeOthers(const std::function<void(FormItem&)>&);  // those that are not selected

  // Undo. The changes between two calls of remember() are one step, and so are nudges in a row.
  void remember();
  bool undo(), redo();  // false: there is nothing to undo or redo

 private:
  struct Moment {
    FormLayout layout;
    std::vector<int> selected;
  };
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
  bool isFrame(const FormItem& i) const { return i.kind == form_.type.rectangle || IsBox(form_.type, i); }
  int hit(Point) const;
  void select(std::vector<int>);
  void toggle(int slot);
  void selectBand(const Rect&);
  std::set<int> tableOf(const FormItem& box) const;            // its group, and the headings right above it
  std::set<int> withTables(std::span<const int> slots) const;  // adds the tables of boxes among them
  void remove(std::span<const int> slots);
  std::optional<std::set<int>> movable(int dx, int dy) const;
  bool restore(std::vector<Moment>& from, std::vector<Moment>& to);

  Form& form_;
  std::vector<int> selected_, new_;
  int clicked_ = -1;  // the first of the selected to be clicked
  std::optional<Drag> drag_;
  Moment now_;
  std::vector<Moment> before_, after_;  // the latest last
  bool nudged_ = false, nudging_ = false;
};
