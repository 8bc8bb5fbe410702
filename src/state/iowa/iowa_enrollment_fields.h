#pragma once
// Window: fields of Iowa's enrollment records that several dialogs edit.
#include "platform/fields.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"

using EnrollmentField = Field<EnrollmentHistoryRecord>;
EnrollmentField Field_Destination(ItemId);  // a school, college, state ...: DestinationLocation
EnrollmentField Field_Facility(ItemId);     // ServiceProviderOrFacility
EnrollmentField Field_AccountableDistrict(ItemId);
EnrollmentField Field_NonpublicSchool(ItemId);
EnrollmentField Field_ResidentCounty(ItemId);  // 0 to 99
EnrollmentField Field_Fte(ItemId);             // 0 to 1; digits after the second decimal are cut off
