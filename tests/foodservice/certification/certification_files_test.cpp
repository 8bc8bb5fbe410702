#include "foodservice/certification/certification_files.h"

#include <gmock/gmock.h>

#include "session/session.h"
#include "session/student_index.h"
#include "support/district.h"
#include "support/students.h"

using namespace foodservice;

namespace {
std::string minnesotaLine(const std::string& id, std::size_t size = 236) {
  std::string line = "abc" + id;
  line.resize(37, ' ');
  line += "20090305Smithson, John";
  line.resize(size, ' ');
  return line;
}

TEST(CertificationFiles, NameOnlyTheStudentsWhoFit) {
  const TestDistrict district;
  StudentSummaryRecord john = TestStudent(1, "Smithson"), elsewhere, plain = TestStudent(3, "Berg");
  john.FirstName = "John";
  john.MiddleName = "Andrew";
  john.GeneralStateID = "1234567890";
  john.MarssAlternateID = "0625000123456";
  john.BirthYear = plain.BirthYear = 2009;
  john.BirthMonth = plain.BirthMonth = 3;
  john.BirthDate = plain.BirthDate = 5;
  elsewhere = john;
  elsewhere.DbBuildingNumber = 12;
  StudentSummaryRecord twin = john;
  twin.StuRefNum = 4;
  twin.FirstName = "Joh";
  twin.GeneralStateID = twin.MarssAlternateID = "123456";
  StudentSummaryRecord shorter = twin;
  shorter.StuRefNum = 5;
  shorter.LastName = "Smith";
  shorter.GeneralStateID = "";
  StudentSummaryRecord twinElsewhere = plain;
  twinElsewhere.StuRefNum = 6;
  twinElsewhere.FirstName = "Joanna";
  twinElsewhere.DbBuildingNumber = 12;
  MemList_Set({{}, elsewhere, john, plain, twin, shorter, twinElsewhere});

  const std::string iowaHeader = "LocalID\tStateID\r\n", iowaRest = "\tSmithson\tJohn\t9\t03\t3/5/2009\tW\tN\tF";
  const struct {
    int state;
    std::string text;
    const char* found;  // record numbers, -1: several; after "/" the lines counted; after "!" the line that failed
  } cases[] = {
      {Wisconsin, "School District 1\r\nSMITH\tJO\tA\t03/05/2009\tx\tY\r\n\t\t\r\nberg\tJo\t \t03/05/2009\t\tB",
       "-1 3 /3"},
      {Wisconsin, "SMITH\tJO\tB\t03/05/2009\tx\tY\rSMITH\tJO\tA\t03/06/2009\tx\tY\rSMITH\tJO\tA\t03/05/2009\rBERG\r",
       "0 0 /4!3"},
      {Iowa,
       iowaHeader + "1\t1234567890" + iowaRest + "\n2\t1234567891" + iowaRest + "\n3\t" + iowaRest + "\n4\t12345" +
           iowaRest,
       "2 0 0 -1 /4"},
      {Iowa, iowaHeader + "1\t1234567891" + iowaRest + "\n2\t12345", "0 /2!3"},
      {Wisconsin, "SMITHSON\tJOH\tA\t03/05/2009\tx\tY\rSMITHSON\tJOHN\tA\t03/05/2009\tx\tY\r", "4 2 /2"},
      {Wisconsin, "SMITH\tJOH\tA\t03/05/2009\tx\tY\rSMITHSON\tJOHN\t\t03/05/2009\tx\tY\r", "5 0 /2"},
      {Wisconsin, "BERG\tJ\t\t03/05/2009\tx\tY\rBERG\tJOANN\t\t03/05/2009\tx\tY\r", "-1 0 /2"},
      {Iowa, iowaHeader + "1\t123456" + iowaRest, "4 /1"},
      {Iowa, iowaHeader, "/0"},
      {Iowa, iowaHeader + "1\t12345678901" + iowaRest, "2 refusals"},
      {Iowa, iowaHeader + std::string(21, '1') + "\t1" + iowaRest, "1 refusals"},
      {Minnesota,
       minnesotaLine("0625000123456") + "\r\n\r\n" + minnesotaLine("062500012345") + "\r\n" + minnesotaLine(""),
       "2 0 0 /4"},
      {Minnesota, minnesotaLine("0625000123456", 235) + "\r" + minnesotaLine("0625000123456"), "/2!1"}};
  for (const auto& c : cases) {
    const CertificationFormat& format = *certificationFormatOf(c.state);
    const CertificationFile file = readCertifications(c.text, format);
    std::string found;
    for (const Certified& child : file.records) found += Fmt("%d ", findCertifiedStudent(child, format));
    found += Fmt("/%d", file.lines) + (file.failedLine ? Fmt("!%d", file.failedLine) : "");
    EXPECT_EQ(file.refusals.empty() ? found : Fmt("%zu refusals", file.refusals.size()), c.found) << c.text;
  }
  MemList_Set({});
}
}  // namespace
