#include "foodservice/barcodes/barcode_font.h"

#include "platform/alerts.h"
#include "platform/files.h"
#include "platform/log_font_text.h"

namespace foodservice {
namespace {
constexpr char endOfItem = 28;

fs::path settingsFile() { return File_GetPrefsFolder() / "QEL Barcodes"; }

void readItem(std::string_view text, BarcodeFont& settings) {
  const std::vector<std::string> pieces = Str_Split(text, '|');
  if (pieces.size() < 11) return;
  settings = {.first = static_cast<std::int16_t>(Num_FromText(pieces[5])),
              .second = static_cast<std::int16_t>(Num_FromText(pieces[6])),
              .font = TextToLogFont(pieces[7]),
              .points = static_cast<std::int16_t>(Num_FromText(pieces[8]))};
}
}  // namespace

bool ReadBarcodeSettingsFile(BarcodeFont& settings) {
  std::string text;
  const OSErrorCode read = File_ReadAll(settingsFile(), text);
  if (read != noErr || text.empty()) return read == noErr || read == notFound;
  const std::size_t endOfHeader = text.find('\r');
  if (endOfHeader == text.npos) {
    WarningBox("Unable to read the header record for this Reports Settings file.");
    return false;
  }
  std::vector<std::string> items = Str_Split(text.substr(endOfHeader + 1), endOfItem);
  items.pop_back();  // what follows the last end is not an item
  constexpr std::string_view tag = "DataItem\t";
  for (const std::string& item : items) {
    if (item.starts_with(tag))
      readItem(item.substr(tag.size()), settings);
    else
      WarningBox("Unknown record type in Report Settings file.");
  }
  return true;
}

void WriteBarcodeSettingsFile(const BarcodeFont& settings) {
  File_ReportOSError(File_Replace(
      settingsFile(),
      Fmt("Barcode_Font_Settings_File\tV1.0\rDataItem\tBarcodeFont|0.0000|0.0000|0.0000|0.0000|%d|%d|%s|%d|0|0|%c",
          settings.first, settings.second, LogFontToText(settings.font).c_str(), settings.points, endOfItem)));
}

}  // namespace foodservice
