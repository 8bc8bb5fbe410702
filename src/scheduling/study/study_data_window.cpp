#include "scheduling/study/study_data_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/arrow_keys.h"
#include "platform/dialogs.h"
#include "platform/fields.h"
#include "platform/lists.h"
#include "platform/popups.h"
#include "scheduling/study_halls.h"
#include "session/draft.h"
#include "session/session.h"
#include "staff/teachers_rooms.h"
#include "students/records/new_student.h"

namespace scheduling {
namespace {
constexpr int gradeMenu = 2200, Quarters = 4;
constexpr IntRange rooms[] = {{0, 99}};
constexpr ItemId done = OK, fill = 1061, save = 1062, roomField = 1101, firstTitle = 2501, roomName = 2505,
                 gradePopup = 2701, readOnlyMark = 2702;
constexpr ItemId nextPeriod = 561;  // a hit of Return
constexpr ItemId grids[Quarters] = {1201, 1301, 1401, 1501};

// A grid's first column names the periods, and its last takes the width that is left.
class StudyDataWindow {
 public:
  explicit StudyDataWindow(Draft<StudyHallGrid>& study) : study_(study) {
    std::vector<TableText::Column> heads{{"Per", 3, Align::Center}};
    for (int day = 0; day < CycleDayCount; ++day) heads.push_back({CycleDayLabels.substr(day, 1), 2, Align::Right});
    heads.push_back({"", 1, Align::Left});
    for (int term = 0; term < terms_; ++term) {
      lists_.emplace_back(grids[term], heads, CellList::DrawProc());
      List_AddRows(lists_.back(), LastPeriodNumber);
      if (terms_ < Quarters) DlgItem_SetText(firstTitle + term, Fmt("Trimester %d", term + 1));
    }
    for (const ItemId item : {firstTitle + Quarters - 1, grids[Quarters - 1]}) DlgItem_Show(item, terms_ == Quarters);
    study.showAccess(readOnlyMark);
    ArrowKeys_Map(roomField);
    Dlg_MapKey(Key::Return, nextPeriod, roomField);
    Popup_Show(gradePopup, gradeMenu, gradeItem_);
  }

  void run() {
    showGrids();
    goTo({});
    Win_Show(dialog_);
    do DlgItem_Enable(save, study_.changed());
    while (handle(Dlg_Modal()) == Then::Stay);
  }

 private:
  struct Place {  // all from 0
    int term = 0, day = 0, period = 0;
  };
  std::uint8_t& roomAt(Place place) { return study_.now[gradeItem_ - 1][place.term][place.day][place.period]; }

  Then handle(ItemId hit) {
    if (hit == done)
      return AskSaveChanges(study_.changed(), [&] { return store(); }) == Leaving::Stay ? Then::Stay : Then::Close;
    if (hit == save) store();
    if (hit == roomField && Dlg_Event().what == DlgEvent::Changed) takeTypedRoom();
    if (hit == fill) fillPeriod();
    if (hit == gradePopup && Popup_TrackAtItem(hit, gradeItem_)) {
      showGrids();
      goTo({});
    }
    if (const std::optional<CellStep> arrow = ArrowKeys_Step(hit)) step(*arrow);
    if (hit == nextPeriod) step({.down = 1, .right = at_.period + 1 == LastPeriodNumber ? 1 : 0});
    for (int term = 0; term < terms_; ++term)
      if (hit == grids[term] && Dlg_Event().what != DlgEvent::Entered) {
        const ListCell cell = List_SelectedCell(lists_[term]);
        goTo(cell.row < 0 ? at_ : Place{term, std::clamp(cell.col - 1, 0, CycleDayCount - 1), cell.row});
      }
    return Then::Stay;
  }

  void showGrids() {
    for (int term = 0; term < terms_; ++term)
      for (int period = 0; period < LastPeriodNumber; ++period) {
        List_SetCell(lists_[term], {period, 0}, std::to_string(period + 1));
        for (int day = 0; day < CycleDayCount; ++day)
          List_SetCell(lists_[term], {period, day + 1}, std::to_string(roomAt({term, day, period})));
      }
  }

  void goTo(Place place) {
    at_ = place;
    before_ = roomAt(at_);
    for (int term = 0; term < terms_; ++term)
      List_SelectCell(lists_[term], term == at_.term ? ListCell{at_.period, at_.day + 1} : ListCell{-1, -1});
    showRoom(before_);
  }

  void showRoom(int room) {
    DlgItem_SetText(roomField, std::to_string(room));
    DlgItem_SelectText(roomField);
    DlgItem_SetText(roomName, studyRoomName(room));
  }

  void takeTypedRoom() {
    if (!study_.take()) return showAll();
    const std::optional<int> room = FieldText_InRanges(roomField, rooms);
    if (!room) DlgItem_Refuse(roomField, FieldText_RangesRefusal(rooms));
    roomAt(at_) = room ? static_cast<std::uint8_t>(*room) : before_;
    showGrids();
    if (room)
      DlgItem_SetText(roomName, studyRoomName(*room));
    else
      showRoom(before_);
  }

  void step(CellStep arrow) {
    const int days = terms_ * CycleDayCount, day = (at_.term * CycleDayCount + at_.day + arrow.right + days) % days;
    const Place next{day / CycleDayCount, day % CycleDayCount,
                     (at_.period + arrow.down + LastPeriodNumber) % LastPeriodNumber};
    goTo(next);
  }

  // Fills a period with the room of its first day: in the half year, or with trimesters in the whole year.
  void fillPeriod() {
    if (!study_.take()) return showAll();
    const int count = terms_ == Quarters ? 2 : Quarters, first = at_.term / count * count;
    const std::uint8_t room = roomAt({first, 0, at_.period});
    for (int term = first; term < first + count; ++term)
      for (int day = 0; day < CycleDayCount; ++day) roomAt({term, day, at_.period}) = room;
    showGrids();
    showRoom(room);
  }

  bool store() {
    const bool isStored = study_.save();
    showAll();
    return isStored;
  }

  void showAll() {
    showGrids();
    goTo(at_);
  }

  const DlgScope dialog_{214};
  const int terms_ = TermFamilyPeriodCount(studyTermFamily());
  Draft<StudyHallGrid>& study_;
  std::vector<CellList> lists_;  // by term
  int gradeItem_ = LowestGradeIn(LoggedInBuilding()) + 1;
  Place at_;
  std::uint8_t before_ = 0;  // the room there before another was typed
};
}  // namespace
}  // namespace scheduling

void EditStudyDataWindow() {
  if (!MayRead(Right::Schedules) || !LoadAllTeachersAndRooms()) return;
  if (LastPeriodNumber < 1 || CycleDayCount < 1) return WarningBox("This building has no class periods yet.");
  const auto read = [](bool) -> std::optional<StudyHallGrid> {
    if (!ReadStudyData()) return {};
    return CurrentAdminInfo->StudyHallGrid;
  };
  Draft<StudyHallGrid> study({.what = "the study data",
                              .right = Right::Schedules,
                              .tables = {&names::SysInfo_StudyData},
                              .read = read,
                              .write = [](auto& edited, auto&) { return WriteStudyData(edited); }});
  if (study.openToChange()) scheduling::StudyDataWindow(study).run();
}
