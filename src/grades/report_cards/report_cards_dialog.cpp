#include "grades/report_cards/report_cards_dialog.h"

#include <utility>

#include "attendance/day_fields.h"
#include "grades/report_cards/card_messages.h"
#include "grades/report_cards/ending_days_dialog.h"
#include "grades/report_cards/format_dialog.h"
#include "grades/report_cards/messages_dialog.h"
#include "grades/report_cards/period_and_students.h"
#include "session/rights.h"

namespace {
constexpr PeriodItems periodItems{.popup = 2703, .firstRadio = 2409};
constexpr WhichItems whichItems{.kinds = 2405,
                                .from = 1102,
                                .to = 1103,
                                .pickUp = 1104,
                                .find = 1105,
                                .students = 2601,
                                .chosen = 2602,
                                .add = 1062,
                                .remove = 1064};
constexpr ItemId endingDay = 1101, endingLabel = 2504, endingDate = 2505, editMessages = 1061;

void showEndingDate(const ReportCardOptions& options, const SchoolCalendar& calendar) {
  const int day = EndingDayOfTerm(options.endingDays, options.term());
  DlgItem_SetText(endingDate, calendar.shown(day, static_cast<int>(Weekday::Whole)));
}

void showEndingDay(const ReportCardOptions& options, const SchoolCalendar& calendar) {
  DlgItem_SetText(endingLabel, Fmt("%s End:", TermShortNames[options.term()]));
  DlgItem_SetText(endingDay, std::to_string(EndingDayOfTerm(options.endingDays, options.term())));
  DlgItem_SelectText(endingDay);
  showEndingDate(options, calendar);
}

void takeEndingDay(ReportCardOptions& options, const SchoolCalendar& calendar) {
  constexpr IntRange days[] = {{0, SchoolDayCount}};
  if (const std::optional<int> day = FieldText_InRanges(endingDay, days)) {
    EndingDayOfTerm(options.endingDays, options.term()) = static_cast<std::uint8_t>(*day);
    showEndingDate(options, calendar);
  } else {
    DlgItem_Refuse(endingDay, Fmt("Enter the number of a school day, from 1 to %d.", SchoolDayCount));
    showEndingDay(options, calendar);
  }
}

bool ask(ReportCardOptions& options, const OwnCardItems& own, StoredMessages& messages) {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  if (!calendar || !ReadEndingDays(options.endingDays)) return false;
  const EndingDayNumbers stored = options.endingDays;

  const DlgScope dialog(own.form);
  PeriodAndStudentsItems choice(periodItems, whichItems, options);
  Fields<CardSwitches> averages({Field_Check(1001, &CardSwitches::cumGpa), Field_Check(1002, &CardSwitches::termGpa),
                                 Field_Check(1003, &CardSwitches::yearGpa)});
  averages.Show(options.shows);
  own.show();
  showEndingDay(options, *calendar);
  bool knowsWhatIsSaved = MayChange(Right::Grades);  // else the ending days hold for these report cards alone
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit == OK) {
      if (!choice.Complete() || !CheckEndingDays(options.term(), options.endingDays)) continue;
      if (options.endingDays == stored) return ReadEndingDays(options.endingDays);  // as others have left them
      if (MayChange(Right::Grades)) SaveEndingDays(options.endingDays, stored);
      return true;
    }
    averages.Accept(hit, options.shows);
    own.accept(hit);
    if (choice.Accept(hit)) showEndingDay(options, *calendar);
    if (hit == endingDay && Dlg_Event().what == DlgEvent::Changed) {
      if (std::exchange(knowsWhatIsSaved, true)) {
        takeEndingDay(options, *calendar);
      } else {
        showEndingDay(options, *calendar);  // for the user to begin anew
        Alert_ReadOnlyRights();
      }
    } else if (hit == editMessages && messages.read(options.messages)) {
      ChooseReportCardMessages(options.messages, "Report Cards");
      messages.save(options.messages);
    }
  }
}
}  // namespace

bool ReportCardsDialog(ReportCardOptions& options, const OwnCardItems& own) {
  StoredMessages messages;  // kept after Cancel too, as are the formatting options
  return messages.read(options.messages) && ask(options, own, messages) && messages.read(options.messages);
}

bool ReportCardsDialog(ReportCardOptions& options) {
  constexpr ItemId formatting = 1063;
  Fields<CardSwitches> results(
      {Field_Check(1004, &CardSwitches::classRank), Field_Check(1005, &CardSwitches::honorRoll)});
  return ReportCardsDialog(options, {.form = 158,
                                     .show = [&] { results.Show(options.shows); },
                                     .accept =
                                         [&](ItemId hit) {
                                           results.Accept(hit, options.shows);
                                           if (hit == formatting) ReportCardFormattingOptionsDialog();
                                         }});
}
