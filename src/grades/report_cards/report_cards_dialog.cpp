#include "grades/report_cards/report_cards_dialog.h"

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
constexpr IntRange endingDays[] = {{0, SchoolDayCount}};

Field<EndingDayNumbers> endingDayOfPeriod(const ReportCardOptions& options) {
  return {.item = endingDay,
          .show =
              [&](const EndingDayNumbers& days) {
                DlgItem_SetText(endingLabel, Fmt("%s End:", TermShortNames[options.term()]));
                DlgItem_SetTextNoFocus(endingDay, std::to_string(EndingDayOfTerm(days, options.term())));
              },
          .take =
              [&](EndingDayNumbers& days) {
                const std::optional<int> day = FieldText_InRanges(endingDay, endingDays);
                if (day) EndingDayOfTerm(days, options.term()) = static_cast<std::uint8_t>(*day);
                return day.has_value();
              },
          .refused = Fmt("Enter the number of a school day, from 1 to %d.", SchoolDayCount),
          .typed = true,
          .putBack = true};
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
  Fields<EndingDayNumbers> day({endingDayOfPeriod(options)});
  day.Show(options.endingDays);
  bool knowsWhatIsSaved = MayChange(Right::Grades);  // otherwise the ending days apply only to these report cards
  Win_Show(dialog);
  for (;;) {
    const int shown = FieldText_InRanges(endingDay, endingDays).value_or(0);
    DlgItem_SetText(endingDate, calendar->shown(shown, static_cast<int>(Weekday::Whole)));
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    const bool isDayTaken = day.Accept(hit, options.endingDays);
    if (hit == OK) {
      if (!isDayTaken || !choice.Complete()) continue;
      if (!CheckEndingDays(options.term(), options.endingDays)) {
        DlgItem_SelectText(endingDay);
        continue;
      }
      if (options.endingDays == stored) return ReadEndingDays(options.endingDays);  // rereads others' changes
      if (MayChange(Right::Grades)) SaveEndingDays(options.endingDays, stored);
      return true;
    }
    averages.Accept(hit, options.shows);
    own.accept(hit);
    const bool isFirstChange = hit == endingDay && Dlg_Event().what == DlgEvent::Changed && !knowsWhatIsSaved;
    if (choice.Accept(hit) || isFirstChange) day.Replace(options.endingDays);
    if (isFirstChange) {
      DlgItem_SelectText(endingDay);  // the user types it again
      knowsWhatIsSaved = true;
      Alert_ReadOnlyRights();
    } else if (hit == editMessages && messages.read(options.messages)) {
      ChooseReportCardMessages(options.messages, "Report Cards");
      messages.save(options.messages);
    }
  }
}
}  // namespace

bool ReportCardsDialog(ReportCardOptions& options, const OwnCardItems& own) {
  StoredMessages messages;  // saved even after Cancel, like the formatting options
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
