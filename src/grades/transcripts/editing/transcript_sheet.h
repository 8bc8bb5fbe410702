#pragma once
// Window: the list for editing one student's transcript in place. Its totals follow every change.
#include <functional>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_rows.h"
#include "platform/edit_list.h"

namespace transcripts {
class TranscriptSheet {
 public:
  // `readTables` reads the tables again, in case another user has just added the name that is typed.
  TranscriptSheet(ItemId list, const TranscriptTables&, std::function<void()> readTables, bool readOnly);

  void show(int recordNumber, StudentTranscript);
  bool accept(ItemId hit);  // call once for each hit. False: a value was refused, and its cell stays open
  bool isTyping() const { return list_.IsTyping(); }  // something that is not in the transcript yet
  StudentTranscript transcript() const;               // as it would be saved

  bool canDelete() const;
  void deleteLine();
  void tidy();  // removes empty lines, and shows what the tables say now; the selection stays where it was

 private:
  using Row = TranscriptRow;
  using Column = EditColumn<Row>;
  std::vector<Column> columns();
  Column yearColumn(), termColumn(), courseColumn(), gradeColumn(), commentColumn();
  Column figureColumn(const char* title, std::string TotalsTexts::*, double TranscriptBase::*, int longest);
  std::function<bool(const Row&)> taking() const;  // the rows whose cells open
  Column markColumn(const char* title, bool TranscriptLine::*);

  const StudentSummaryRecord& student() const;
  TranscriptLine& lineOf(const Row& row) { return edited_.lines[row.line]; }
  const Row* selected() const;
  bool hasBase() const;
  TotalsTexts totalsOf(const Row&) const;

  std::string accepted(const std::function<std::string()>& type) const;  // empty, or why not
  void fill();
  void follow(ItemId hit);
  void addLine(int column);
  void addBaseValues();
  void completeCourseName();

  const ItemId item_;
  const TranscriptTables& tables_;
  const std::function<void()> readTables_;
  int recordNumber_ = -1;
  StudentTranscript edited_;
  EditList<Row> list_;
  int added_ = -1;         // the row of the line or base values just added
  std::size_t typed_ = 0;  // letters of a course's name, without its completion
};
}  // namespace transcripts
