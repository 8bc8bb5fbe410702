#pragma once
// Window: "Select Export Format", and the text file of students that it chooses: with or without their families.
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_Contacts.h"

enum class ExportFormat { Analysis = 1, Mailing };
std::optional<ExportFormat> SelectExportFormatDialog();  // none: canceled

std::vector<ListColumn<ContactRecord>> MailingColumns();  // name and address

// Asks for the format, then for the file. For a mailing, a row is written once for each primary contact who gets mail,
// or once with an empty contact. `stuRefNums`: the student of each row. False: canceled, or the user has been told.
bool WriteAnalysisOrMailingFile(const TableText&, std::span<const std::uint32_t> stuRefNums,
                                std::string_view defaultName,
                                const std::vector<ListColumn<ContactRecord>>& contactColumns = MailingColumns());
