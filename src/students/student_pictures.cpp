#include "students/student_pictures.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>

#include "platform/alerts.h"
#include "platform/draw.h"
#include "platform/files.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/connection.h"

namespace {
struct Source {  // with another one the index is read again
  int vendor = 0;
  std::string database;
  std::array<std::uint8_t, MaxBuildings> buildings{};
  bool operator==(const Source&) const = default;
};

struct Picture {
  fs::path folder;
  std::string name;
};
using Index = std::map<int, Picture>;                      // by student number
using Students = std::map<std::string, int, std::less<>>;  // student numbers by the photographer's

// "12345","12345.jpg" in each line; the picture itself is a bitmap of that name.
void readIndex(std::string text, const fs::path& folder, const Students& students, Index& index) {
  text.resize(text.rfind('\r') + 1);  // a line without its end may be a part of one
  TextReader lines(std::move(text));
  for (std::vector<std::string> line; lines.row(line, ',');) {
    if (line.size() < 2 || line[0].empty() || !std::isdigit(static_cast<unsigned char>(line[0][0]))) continue;
    const auto student = students.find(District_PhotoExportVariant() ? line[0] : std::to_string(Num_FromText(line[0])));
    const std::string& name = line[1];
    if (student == students.end() || name.size() < 4 || name.find_first_of("/\\") != name.npos) continue;
    index.try_emplace(student->second, folder, name.substr(0, name.size() - 3) + "bmp");
  }
}

Index read() {
  Index index;
  Students students;
  for (const StudentSummaryRecord& s : MemoryList)
    if (s.IsInUse) students.try_emplace(PhotographersID(s), s.StudentID);
  const auto data = DistrictDataFolder();
  for (int n = 1; data && n < BuildingCount; ++n) {
    if (!BuildingSelectedFlags[static_cast<std::size_t>(n)]) continue;
    const std::string building = Fmt("%03d", BuildingNumberAt(n)), name = building + "DATAMAC\\XREFPICT.TXT";
    const auto file = File_InFolder(*data, name), pictures = File_InFolder(*data, building + "PCTFILEC");
    std::string text;
    if (file && pictures && File_ReadAll(*file, text) == noErr)
      readIndex(std::move(text), *pictures, students, index);
    else if (!Login_IsDistrictLevel())
      WarningBox(
          Fmt("The Student Picture Description file could not be found ('\\%s').  Student Pictures will not be "
              "displayed.",
              name.c_str()));
  }
  return index;
}
}  // namespace

std::string PhotographersID(const StudentSummaryRecord& s) {
  if (!District_PhotoExportVariant()) return std::to_string(s.StudentID);
  const std::string_view id = s.GeneralStateID;
  return std::string(id.substr(std::min(id.find_first_not_of('0'), id.size())));
}

std::string StudentPicture(int studentID) {
  static Source source;
  static Index index;
  const Source now{Preferences.PhotoVendor, SqlDefaultConnection.login.dataSourceName.str(), BuildingSelectedFlags};
  if (now.vendor == 0) return "";
  if (!(source == now)) {
    source = now;
    index = read();
  }
  const auto picture = index.find(studentID);
  if (picture == index.end()) return "";
  const auto file = File_InFolder(picture->second.folder, picture->second.name);
  return file && fs::exists(*file) ? file->string() : "";
}

void DrawStudentPicture(int studentID, const Rect& box) {
  constexpr int dotsPerPixel = 10;
  const std::string picture = StudentPicture(studentID);
  const Point pixels = picture.empty() ? Point() : Image_Size(picture);
  if (pixels.x > 0)
    Draw_Image({box.left, box.top, std::min(box.right, box.left + dotsPerPixel * pixels.x),
                std::min(box.bottom, box.top + dotsPerPixel * pixels.y)},
               picture);
}
