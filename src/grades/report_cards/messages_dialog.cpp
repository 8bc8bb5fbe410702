#include "grades/report_cards/messages_dialog.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"

namespace {
constexpr ItemId done = OK, revert = 1061, messageList = 2601, prompt = 2701;
constexpr int longestMessage = 80, messageColumn = 2;

struct Row : ReportCardMessage {
  std::string readers;
};

std::vector<Row> rowsOf(const ReportCardMessagesRec& messages) {
  std::vector<Row> rows{{messages.forEveryone, "Everyone"}};
  for (int grade = 0; const ReportCardMessage& message : messages.forAGrade)
    rows.push_back({message, Fmt("Grade %d", grade++)});
  return rows;
}

std::vector<EditColumn<Row>> columns() {
  return {Cell_Check<Row>({"x", 3, Align::Center, [](const Row& row) { return row.IsPrintMessage ? "1" : "0"; }},
                          [](Row& row, const std::string& typed) {
                            row.IsPrintMessage = typed == "1";
                            return std::string();
                          }),
          Cell_Shown<Row>({"For", 11, Align::Left, [](const Row& row) { return row.readers; }}),
          Cell_Text<Row>({"Message", 0, Align::Left, [](const Row& row) { return row.TheMessage.str(); }},
                         longestMessage, [](Row& row, const std::string& typed) {
                           row.TheMessage = typed;
                           return std::string();
                         })};
}
}  // namespace

void ChooseReportCardMessages(ReportCardMessagesRec& messages, std::string_view document) {
  const DlgScope dialog(220);
  Win_SetTitle(dialog, document);
  DlgItem_SetText(prompt, "Check the messages to be printed on " + std::string(document) + ".");
  EditList<Row> list(messageList, columns());
  list.Show(rowsOf(messages));
  Win_Show(dialog);
  list.Open({0, messageColumn});
  for (;;) {
    DlgItem_Enable(revert, list.changed);
    const ItemId hit = Dlg_Modal();
    if (!list.Accept(hit)) continue;
    if (hit == done) break;
    if (hit != revert) continue;
    if (Alert_Warning(Alert::DiscardChanges, {"report card messages"}) == Answer::Yes) {
      list.Show(rowsOf(messages));
      list.changed = false;
    }
    list.Open({std::max(list.selected, 0), messageColumn});
  }
  messages.forEveryone = list.rows.front();
  std::copy(list.rows.begin() + 1, list.rows.end(), messages.forAGrade.begin());
}
