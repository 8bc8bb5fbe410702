#include "reports/export_format_dialog.h"

#include "platform/dialogs.h"
#include "reports/file_layout.h"
#include "students/runs/mailing.h"
#include "students/student_values.h"

namespace {
struct MailingLine {
  int row;
  ContactRecord contact;
};

std::vector<MailingLine> mailingLines(ContactSource& source, std::span<const std::uint32_t> stuRefNums) {
  std::vector<MailingLine> lines;
  for (int row = 0; const std::uint32_t student : stuRefNums) {
    for (const ContactRecord& contact : AddresseesOf(source, student)) lines.push_back({row, contact});
    ++row;
  }
  return lines;
}

std::string titledFirstName(const ContactRecord& contact) {
  return (contact.Title.empty() ? "" : contact.Title.str() + " ") + contact.FirstName.str();
}
}  // namespace

std::optional<ExportFormat> SelectExportFormatDialog() {
  constexpr ItemId formats = 2401;
  const DlgScope dialog(280);
  Radio_Check(formats, static_cast<int>(ExportFormat::Analysis));
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) return static_cast<ExportFormat>(Radio_Get(formats, 2));
  }
}

std::vector<ListColumn<ContactRecord>> MailingColumns() {
  return {{"Fam Last Name", 0, {}, [](const ContactRecord& contact) { return contact.LastName.str(); }},
          {"Fam First Name", 0, {}, titledFirstName},
          {"Address", 0, {}, [](const ContactRecord& contact) { return contact.Address.str(); }},
          {"CSZ", 0, {}, FormatCityStateZip}};
}

bool WriteAnalysisOrMailingFile(const TableText& table, std::span<const std::uint32_t> stuRefNums,
                                std::string_view defaultName,
                                const std::vector<ListColumn<ContactRecord>>& contactColumns) {
  const auto write = [&](const TableText& text) {
    return WriteTextFile(text, defaultName, "\r", {}, ErrorCreatingTextFile);
  };
  const std::optional<ExportFormat> format = SelectExportFormatDialog();
  if (format != ExportFormat::Mailing) return format && write(table);
  const std::optional<StudentRun> run = StudentRun::load(Rows::Contacts);
  if (!run) return false;

  std::vector<ListColumn<MailingLine>> columns;
  for (int n = 0; n < std::ssize(table.columns); ++n)
    columns.push_back(
        {table.columns[n].title, 0, {}, [&, n](const MailingLine& line) { return table.text(line.row, n); }});
  for (const ListColumn<ContactRecord>& column : contactColumns)
    columns.push_back({column.title, 0, {}, [&column](const MailingLine& line) { return column.text(line.contact); }});
  const std::vector<MailingLine> lines = mailingLines(run->contacts(), stuRefNums);
  return write(Table_Of(columns, lines));
}
