#pragma once
// Window: the page in the designer's window, at its real size.
#include <optional>

#include "forms/designer/form_editor.h"

class DesignSurface {
 public:
  DesignSurface(const Form&, const FormEditor&, ItemId item, ItemId across, ItemId down);
  Point toPage(Point inItem) const;        // in design units
  Rect toItem(const Rect&) const;          // and back
  Rect visible() const;                    // part of the page
  static Rect toScreen(const Rect&);       // the same size in dots
  static Rect wordsIn(const Rect& place);  // the words' part of an item's area

  void layoutChanged();
  void setOutline(std::optional<Rect>);  // what a drag would do
  void reveal(const Rect&);
  void redraw();
  void takeKeys();

 private:
  void draw(const Rect& area) const;
  void drawItem(const FormItem&, bool selected) const;
  void drawWhose() const;
  void drawRepeats(const FormItem&, const Rect& text) const;

  const Form& form_;
  const FormEditor& editor_;
  ItemId item_;
  Rect whole_;  // the paper and all items, in design units
  std::optional<Rect> outline_;
};
