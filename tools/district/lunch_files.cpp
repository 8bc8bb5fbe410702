// What comes into the food service's office: parents' payments and the state's file of certified children. Also, a few
// free and reduced students have no approval.
#include "platform/files.h"
#include "sample.h"
#include "sql/queries.h"

namespace {
constexpr std::size_t paymentDay = 70, childrenInAFile = 12;

std::vector<std::size_t> someMembers(const Sample& sample) {
  std::vector<std::size_t> chosen;
  const std::size_t step = sample.students.size() / childrenInAFile + 1;
  for (std::size_t n = 1; n < sample.students.size(); n += step)
    if (sample.students[n].IsMember && sample.students[n].Grade != AdultGrade) chosen.push_back(n);
  return chosen;
}

std::string certificationOf(const StudentsRow& s, int state) {
  const char *last = s.LastName.c_str(), *first = s.FirstName.c_str();
  const std::string born = Fmt("%02d/%02d/%04d", s.BirthMonth, s.BirthDate, s.BirthYear);
  if (state == Wisconsin)
    return Fmt("%s\t%s\t%.1s\t%s\t%s\tS\r\n", last, first, s.MiddleName.c_str(), born.c_str(),
               s.GeneralStateID.c_str());
  if (state == Iowa)
    return Fmt("%d\t%s\t%s\t%s\t%d\t%d\t%s\t\t\t\r\n", s.StudentID, s.GeneralStateID.c_str(), last, first,
               s.DbBuildingNumber, s.Grade, born.c_str());
  return Fmt("   %-13s%21s%04d%02d%02d%-191s\r\n", s.MarssAlternateID.c_str(), "", s.BirthYear, s.BirthMonth,
             s.BirthDate, Fmt("%s, %s", last, first).c_str());
}

bool writeFiles(Sample& sample) {
  const int state = sample.order.state;
  const std::string day = Date_ToText(sample.days[paymentDay], true);
  std::string revTrak, rSchoolToday, certified, unusedFields;
  if (state == Iowa)
    certified = "LocalID\tStateID\tLastName\tFirstName\tSchool#\tGrade\tBirthDate\tRace\tFreeSIS\tLunchPrg\r\n";
  for (int field = 8; field <= 26; ++field) unusedFields += "\"\",";
  for (const std::size_t n : someMembers(sample)) {
    const StudentsRow& s = sample.students[n];
    std::uint32_t family = 0;
    for (const ContactSlot& link : sample.contacts[n].Slots)
      if (link.RecordType == 7) family = link.FamRefNum;
    const int dollars = 5 * sample.random.from(4, 20);
    revTrak += Fmt(R"(%zu,%s,"","","","%s",%d.00,%s%c%u)"
                   "\r\n",
                   n, day.c_str(), s.LastName.c_str(), dollars, unusedFields.c_str(), family ? 'F' : 'S',
                   family ? family : s.StuRefNum);
    rSchoolToday += Fmt("%s,%zu,%d.50,%c,%u,%u,%s,%s\r\n", day.c_str(), n, dollars, family ? 'F' : 'S', family,
                        s.StuRefNum, s.LastName.c_str(), s.FirstName.c_str());
    certified += certificationOf(s, state);
  }
  const auto write = [&](const char* name, const std::string& text) {
    return File_ReportOSError(File_Replace(sample.order.settings / name, text));
  };
  const bool stateCertifies = state == Wisconsin || state == Iowa || state == Minnesota;
  return write("RevTrak Deposits.csv", revTrak) && write("rSchoolToday Deposits.csv", rSchoolToday) &&
         (!stateCertifies || write("Direct Certification.txt", certified));
}

bool addLunchFiles(Sample& sample) {
  const std::string loseApprovals = "DELETE FROM " + SqlName(names::StudentLunchTransactions) +
                                    " WHERE TransactionType IN (4,5) AND CRC32(StuRefNum)%8=0";
  return SqlSucceeded(SqlExecDefault(sample.errors, loseApprovals)) &&
         (sample.order.settings.empty() || writeFiles(sample));
}
}  // namespace

const SampleStep step{"lunch files", {"lunch"}, addLunchFiles};
