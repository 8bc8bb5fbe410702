#pragma once
// Window: the elements of one student's electronic transcript, in order.
#include <string>

#include "attendance/attendance_tally.h"
#include "grades/transcripts/official/transcript_run.h"
#include "reports/xml_lines.h"
#include "sql/tables/Sql_SysInfo.h"

namespace transcripts {
struct SendingSchool {
  const SchoolDataRecord& data;
  ContactRecord contact;
  double carnegieDivisor;
};

struct AcademicSummary {
  double gpa = 0, weightedGpa = 0;
  int rank = 0, weightedRank = 0, classSize = 0;
  bool complete = true;  // the lines have everything: there are no base values
};

struct ExchangeRecord : RunStudent {
  const TranscriptRun& run;
  const SendingSchool& school;
  AcademicSummary academic;
  MembershipDays days;
  bool hasHealthAlert;
};

void writeStudentRecord(XmlFile&, const ExchangeRecord&);  // what is inside StudentRecordExchangeData
}  // namespace transcripts
