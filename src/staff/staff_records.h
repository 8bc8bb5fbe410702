#pragma once
// The staff that Minnesota's districts report to the state: licensed staff with their assignments, and nonlicensed
// staff. If something fails, the user has been told. The templates are for these three kinds of records.
#include <array>
#include <optional>
#include <vector>

#include "sql/tables/Sql_Staff.h"

// Returns "19641005", as the state's files have it, for that or "10/5/1964". None: not a date up to today.
std::optional<std::string> StaffBirthDate(std::string_view typed);
std::string StaffNameKey(const StaffPerson&);  // "OLSON, ANN", by which lists are sorted
std::optional<std::vector<LicensedStaffRec>> ReadLicensedStaffList();
std::optional<std::vector<NonlicensedStaffRec>> ReadNonlicensedStaffList();
std::optional<std::vector<StaffAssignmentRec>> ReadStaffAssignmentsOfStaff(int licensedStaff);  // as they were entered

// In the state's order. Each is a YesNoCode.
inline constexpr std::array StaffEthnicityFlags{&StaffPerson::EthnicityHispanic,        &StaffPerson::EthnicityIndian,
                                                &StaffPerson::EthnicityAsian,           &StaffPerson::EthnicityBlack,
                                                &StaffPerson::EthnicityPacificIslander, &StaffPerson::EthnicityWhite};

const TableName& StaffTableOf(const LicensedStaffRec&);
const TableName& StaffTableOf(const NonlicensedStaffRec&);
const TableName& StaffTableOf(const StaffAssignmentRec&);

template <class Record>
bool ReadStaffRecord(int index, std::optional<Record>&);  // none: it has been deleted

// All or nothing, even as a part of an open transaction.
template <class Record>
bool AddStaffRecord(Record&);  // it gets the next free index
template <class Record>
bool SaveStaffRecord(const Record&);
template <class Record>
bool DeleteStaffRecord(const Record&);  // licensed staff with their assignments
