#pragma once
// What a key or a click does in a window, before the item that has the focus gets it. One question comes first: can
// what was typed be used? The place where it stands answers: a field, Find, a list, or a button, where nothing can be
// typed. Behind it are only mapped keys and letters. Keys that wait while the program is busy are input.h's.
#include "platform/find_field.h"
#include "platform/qt/ui.h"

class WindowKeys {
 public:
  explicit WindowKeys(DlgWindow& window) : window_(window) {}

  bool Takes(const QObject& at, const QKeyEvent&);   // false: it is the item's
  bool Leads(QObject* item, const QShortcutEvent&);  // Alt and a letter, to an item in sight. False: Qt does the rest
  bool HoldsUp(QPoint click);                        // true: it comes again, unless the user is told something
  bool MayClose();                                   // the window. False: the user is told why not
  QWidget* PassedOver(bool next);                    // the list that Tab leaves out, or none
  bool HasUseFor(const QKeyEvent&) const;            // false: what does nothing in a message
  void Map(int key, ItemId hit, ItemId only);        // Dlg_MapKey
  bool Mapped(const QKeyEvent&);                     // the program hears of it, once it has heard of the rest
  bool GoToFind();                                   // false: there is none that leads from record to record
  void Pressed(const QObject* item);                 // by the mouse: a Save that is grey leads to Find
  // How far the item, or the row, that this click meets has moved when it is delivered. Null: it meets none.
  std::function<QPoint()> Follow(QPoint click) const;

  struct FindField {  // of FindField_Settle
    ItemId field, hit, list;
    WhoseNumber whose{};
    bool named = false;  // by FindField_SetNamed
  };
  void SetFind(FindField);
  void SetNamed(ItemId field, bool oneRow);
  const FindField* At(ItemId field) const;  // null: it is another one
  std::string TakeRefusal();  // what the user is told in place of what he did, when the program waits again

 private:
  struct Mapping {
    int key;
    ItemId hit, only;
  };
  const Mapping* KeyFor(const QKeyEvent&) const;
  bool GoesOn(const QKeyEvent&) const;  // from the item that the user is in

  // The question. True: the program hears first of what was typed, or the user does; `now`, or when the key comes.
  bool IsHeldUp(bool now);
  const FindField* Unsettled() const;  // that he is in, with a text that the program does not know yet; null: none
  std::string WhyNot() const;          // what was typed where he is can't be used; empty: it can
  std::string WhyAnothersNumber() const;
  void Tell(std::string);

  void FollowLetter(const QKeyEvent&);  // to an item on a pane that another one covers, or past a Save that is grey
  bool EndsEntry(const QKeyEvent&);     // Return in a field of a record leads back to Find, as Save does

  DlgWindow& window_;
  std::vector<Mapping> mappings_;
  std::vector<FindField> finds_;
  std::string refusal_;  // TakeRefusal
  std::string asked_;    // the text of which he was told last
  QString inVain_;       // typed where nothing can be
};
