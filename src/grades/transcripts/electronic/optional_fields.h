#pragma once
// What a building may leave out of its electronic transcripts.
#include <array>

enum class ETranscriptOptionalField {  // indexes in SchoolDataRecord::IsOptionalChecked
  Suffix,
  FosterCare,
  LocalId,
  SocialSecurityNumber,
  ResidentDistrictCode,
  ResidentDistrictName,
  EntryDate,
  ExitDate,
  DaysEnrolled,
  DaysPresent,
  Gifted,
  Immigrant,
  Migrant,
  Homeless,
  EarlyInterveningServices,
  Assessments,
  ReasonForNoAssessment,
  ExcessiveGpa
};
using ETranscriptOptionalFields = std::array<bool, 18>;
