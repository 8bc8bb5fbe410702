#include "../reporting_school.h"
#include "state/wisconsin/incidents/incident_dialogs.h"
#include "state/wisconsin/student_data/secondary_disabilities.h"

namespace {
using testing::ElementsAre;
using testing::EndsWith;
class WisconsinStudent : public ReportingSchool<Wisconsin> {};
constexpr ItemId add = 1061, editRemovals = 1061, print = 1064;

TEST_F(WisconsinStudent, AnIncidentWithItsRemovals) {
  Pupil ann = pupil(1);
  ann.PrimaryDisability = 2;
  std::vector<IncidentRecord> incidents;
  ui.click(add)
      .type(1101, "10/2")
      .click(OK)
      .answer("No primary incident type")
      .pick(2701, "Assault")
      .click(editRemovals);
  ui.click(add)
      .pick(2701, "Expulsion")
      .type(1101, "10/1")
      .click(1002)
      .click(1005)
      .click(OK)
      .answer("must not be before Incident Date");
  ui.type("10/2").type(1102, "300").click(OK).answer("from 0.0 to 256.0").type(1102, "1.25");
  ui.pick(2701, 2).check([&] { EXPECT_FALSE(ui.enabled(1002) || ui.enabled(2702)); }).click(OK);
  ui.click(OK).check([&] { EXPECT_EQ(ui.text(2501), "Out-of-School Suspension"); }).click(OK);
  ui.key("Return").click(editRemovals).click(add).click(OK).answer("Choose the type");
  ui.pick(2701, 1).click(OK).click(OK).click(Cancel);  // discards the second removal
  ui.click(print).system("print", "text");
  chooseFile().click(OK).click(OK);
  EXPECT_TRUE(EditIncidentsDialog_WI(incidents, ann));
  EXPECT_THAT(incidents, ElementsAre(IncidentRecord{
                             date(10, 2, 2017), 2018, "AS", "XX", {{date(10, 2, 2017), 2018, 13, "OS", "CD  "}}}));
  ui.row(2602, 0).key("Return").type(1101, "10/3").click(OK).answer("must not be after Removal Date").click(Cancel);
  ui.click(1063).answer("Delete the incident of 10/02/17 and its removals?", "No").click(OK);
  EXPECT_FALSE(EditIncidentsDialog_WI(incidents, ann));
  EXPECT_THAT(file(), EndsWith("\tPrimary Disability 4\r10/02/17\t2018\tAssault\tNone\t10/02/17\t\t1.3\tOut-of-School "
                               "Suspension\tN\tN\tN\tN\tN\t7\tCD  Cognitive Disability" +
                               std::string(33, '\t') + "\r"));
}

TEST_F(WisconsinStudent, SecondaryDisabilities) {
  constexpr ItemId list = 2601, save = 1062;
  GeneralStudentRow general{.SD_MultipleDisability1 = 7, .SD_MultipleDisability3 = 3, .SD_MultipleDisability4 = 3};
  const auto tick = [&](int code) -> UiScript& { return ui.row(list, code - 1); };
  tick(6).click(save).answer("LD  Specific Learning Disability can not also be");
  tick(2);
  tick(6).click(save).answer("cannot be paired");
  tick(9);
  tick(10);
  tick(11).answer("per student is 5.");
  tick(2).click(save);
  tick(1).click(OK).answer("Save changes?", "No");
  EditSecondaryDisabilitiesDialog(general, 6);
  EXPECT_EQ(general, (GeneralStudentRow{.SD_MultipleDisability1 = 3,
                                        .SD_MultipleDisability2 = 7,
                                        .SD_MultipleDisability3 = 9,
                                        .SD_MultipleDisability4 = 10}));
}
}  // namespace
