#include "state/south_dakota/special_education.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "support/ui_script.h"

namespace {
class SpecialEducation : public testing::Test {
 protected:
  SpecialEducation() { StateSelector = SouthDakota; }
  ~SpecialEducation() override { StateSelector = state; }

  const std::int16_t state = StateSelector;
  StudentSummaryRecord summary;
  GeneralStudentRow general;
  UiScript ui;
};

TEST_F(SpecialEducation, MultipleDisabilitiesAreTwoDifferentOnes) {
  ui.type(1101, "2.25")
      .type(1102, "100")
      .click(OK)
      .answer("from 0.0 to 99.9")
      .type(1102, "99.9")
      .type(1112, "Yes")
      .pick(2709, 7)
      .pick(2711, 2);
  ui.click(OK).answer("at least two").pick(2712, 2).click(OK).answer("duplicate").pick(2712, 3).click(OK);
  SpecialEducationDialog(summary, general, "");
  EXPECT_EQ(general, (GeneralStudentRow{.SD_MultipleDisability1 = 1,
                                        .SD_MultipleDisability2 = 2,
                                        .SD_OccupationalTherapy = 23,
                                        .SD_PhysicalTherapy = 999,
                                        .SD_AssistedTechServices = 1}));

  ui.pick(2709, 13).answer("ANNA has").click(OK);
  SpecialEducationDialog(summary, general, "ANNA has this student open.");
  EXPECT_EQ(summary.PrimaryDisability, 6);

  ui.pick(2709, 13).click(OK);
  SpecialEducationDialog(summary, general, "");
  EXPECT_EQ(general.SD_MultipleDisability1 + general.SD_MultipleDisability2, 0);
}
}  // namespace
