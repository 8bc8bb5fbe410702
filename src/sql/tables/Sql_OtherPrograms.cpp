// Tables that other programs on this database use. This one creates them.
#include "sql/tables/named_columns.h"

namespace {
struct Visit {
  std::int32_t AutoSequenceID = 0;
  std::uint32_t StuRefNum = 0;
  Seconds1904 TimeIn = 0, TimeOut = 0;
  std::int16_t ReasonID = 0, ActionID = 0;
  FixedText<255> Comment;
};
constexpr auto visits = Numbered<Visit>(
    {COLUMN(AutoSequenceID, Sql::Integer, "NOT NULL AUTO_INCREMENT"), COLUMN(StuRefNum), COLUMN(TimeIn, Sql::DateTime),
     COLUMN(TimeOut, Sql::DateTime), COLUMN(ReasonID), COLUMN(ActionID), COLUMN(Comment)});
const Table<Visit> Visits{names::VisitLog_Main, visits, {1}};

struct Named {
  std::int16_t id = 0;
  FixedText<32> name;
};
constexpr auto actions = Numbered<Named>({COLUMN_AS("ActionID", id), COLUMN_AS("Action", name)});
constexpr auto reasons = Numbered<Named>({COLUMN_AS("ReasonID", id), COLUMN_AS("Reason", name)});
const Table<Named> VisitActions{names::VisitLog_Actions, actions, {1}},
    VisitReasons{names::VisitLog_Reasons, reasons, {1}};

struct Event {
  std::int32_t AutoSequenceID = 0;
  Seconds1904 DateTime = 0;
  std::uint32_t StuRefNum = 0;
  std::int16_t EventType = 0;
};
constexpr auto events = Numbered<Event>({COLUMN(AutoSequenceID, Sql::Integer, "NOT NULL AUTO_INCREMENT"),
                                         COLUMN(DateTime, Sql::DateTime), COLUMN(StuRefNum), COLUMN(EventType)});
const Table<Event> RegistryEvents{names::SIF_Events, events, {1}};
}  // namespace
