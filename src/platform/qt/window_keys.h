#pragma once
// What a key does in a window, before the item that has the focus gets it: Takes() is the place to begin. Keys that
// wait while the program is busy are input.h's, those within a list lists_user.cpp's, in an open popup popups.cpp's.
// What concerns Find stands in find_keys.cpp.
#include "platform/find_field.h"
#include "platform/qt/ui.h"

class ListView;

class WindowKeys {
 public:
  explicit WindowKeys(DlgWindow& window) : window_(window) {}

  bool Takes(const QObject& at, const QKeyEvent&);   // false: it is the item's
  bool Leads(QObject* item, const QShortcutEvent&);  // Alt and a letter, to an item in sight. False: Qt does the rest
  QWidget* PassedOver(bool next);                    // the list that Tab leaves out, or none
  bool HasUseFor(const QKeyEvent&) const;            // false: a character that does nothing in a message
  void Hear(const DlgEvent&);                        // of all that the user does
  void Map(int key, ItemId hit, ItemId only);        // Dlg_MapKey

  struct FindField {  // of FindField_Settle
    ItemId field, hit, list;
    bool refused = false;  // and nothing typed since
    bool named = false;    // by FindField_SetNamed
    bool doubted = false;  // by FindField_SetDoubted
    ItemId others = 0;     // by FindField_SetOthers
    Strayed strayed{};     // FindField_SetStrayed
  };
  void SetFind(ItemId field, ItemId hit, ItemId list);
  FindField* At(ItemId field);  // null: it is another one
  FindField* Unsettled();       // that the user is in, with a text that he has typed since it was settled; null: none
  FindField* Doubted();         // that he is in
  void Refused(ItemId);
  // The user is about to go on from such a field, with a click at that place. True: its hit comes first.
  bool SettlesFirst(QPoint click);
  bool MayClose();  // the window. False: the user hears first of what he has typed

  struct {
    QPointer<QWidget> choice, field;
  } leads;                    // from a choice just made by keyboard to where the program would have gone
  QPointer<QWidget> reached;  // from a box just ticked by the mouse: a Tab means to go there
  std::string refusal;        // that the user is told when the program waits again, in place of what his key would do
  std::string TakeRefusal();  // for the program: empty if his key counts

 private:
  struct Mapping {
    int key;
    ItemId hit, only;
  };

  // Each of these takes the key, or leaves it to the next.
  bool IsThere(const QKeyEvent&);         // where a Tab would lead him
  bool TypedWithAlt(const QKeyEvent&);    // before the Alt of a letter was up again: the character comes without it
  bool NamedElsewhere(const QKeyEvent&);  // the next record, and not in Find: FindField_SetStrayed
  bool NamedElsewhere(QPoint click);
  bool NamesByNumber(const QKeyEvent&);  // in a list of names, which shows none: the field above it takes the number
  std::string TypedHere();               // in the field that the user is in, and not in Find
  bool MayNameAnother(const std::string& text, StrayedName::After) const;
  void Ask(const std::string& text, StrayedName::After);  // the Find behind, before the user fills in more
  bool SettlesFirst(const QKeyEvent&);
  bool CutsWord();  // the user goes on after a text that did not fit, or closes the window: he hears of it first
  bool CutsWord(const QKeyEvent&);
  bool ChoseByBlank(const QKeyEvent&);  // the row that was named before it
  bool ChoseByBlank(QPoint click);
  bool TakeNamed(ListView&);         // false: several are called so, and the user is told
  bool MissesRow(const QKeyEvent&);  // the user goes on after a word that no row of the list begins with, or several do
  // What is typed at a choice goes into the field that it leads to, and at a tab into Find. Without one, and at
  // whatever else takes no typing, the user is told at the end of the word, and the key or click that ends it does
  // nothing else.
  bool TypedInVain(const QKeyEvent&);
  bool TellsOfVain();
  void FollowLetter(const QKeyEvent&);  // to an item on a pane that another one covers, or past a Save that is grey
  bool Mapped(const QKeyEvent&);
  // Where records are stepped through, the next number or name follows a Return in any field, and Save also when what
  // was typed is stored already. It must not end up in the record shown.
  bool EndsEntry(const QKeyEvent&);
  bool GoToFind();                // false: it is another window
  DlgWindow* FindBehind() const;  // the window with the Find that this one is about: itself or one below; null: none

  const Mapping* KeyFor(const QKeyEvent&) const;
  bool GoesOn(const QKeyEvent&) const;  // from the item that he is in
  void Settle(FindField&, DlgEvent::What);
  void Tell(std::string);

  DlgWindow& window_;
  std::vector<Mapping> mappings_;
  std::vector<FindField> finds_;
  std::pair<std::string, StrayedName::After> strayed_;  // what may name another record
  QPointer<QWidget> place_;                             // where the last key was typed
  QPointer<QWidget> ledTo_;  // by the letter of its label, if that was the last letter; or the box that it ticked
  QString typedThere_;       // in vain
};
