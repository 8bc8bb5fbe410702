#include "students/records/student_pictures.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>

#include "platform/alerts.h"
#include "platform/draw.h"
#include "platform/files.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/connection.h"

namespace {
struct Source {  // if it changes, the index is read again
  int vendor = 0;
  std::string database;
  std::array<std::uint8_t, MaxBuildings> buildings{};
  bool operator==(const Source&) const = default;
};

struct Picture {
  int building;
  fs::path folder;
  std::string name;
};
struct Index {
  Source source;
  std::multimap<std::string, Picture> pictures;  // by PhotographersID, in the order of the files
} loaded;

Source sourceOf(int vendor) { return {vendor, SqlDefaultConnection.login.dataSourceName.str(), BuildingSelectedFlags}; }

// "12345","12345.jpg" in each line; the picture itself is a bitmap of that name.
void ParsePictureIndexFile(std::string text, int building, const fs::path& folder) {
  text.resize(text.rfind('\r') + 1);  // a line without its end may be incomplete
  TextReader lines(std::move(text));
  for (std::vector<std::string> line; lines.row(line, ',');) {
    if (line.size() < 2 || line[0].empty() || !std::isdigit(static_cast<unsigned char>(line[0][0]))) continue;
    const std::string student = District_PhotosGoByStateId() ? line[0] : std::to_string(Num_FromText(line[0]));
    const std::string& name = line[1];
    if (student == "0" || name.size() < 4 || name.find_first_of("/\\") != name.npos) continue;
    loaded.pictures.emplace(student, Picture{building, folder, name.substr(0, name.size() - 3) + "bmp"});
  }
}

bool readBuilding(const fs::path& data, int number) {
  const std::string building = Fmt("%03d", number), name = building + "DATAMAC\\XREFPICT.TXT";
  const auto file = File_InFolder(data, name), pictures = File_InFolder(data, building + "PCTFILEC");
  std::string text;
  if (file && pictures && File_ReadText(*file, text) == noErr) {
    ParsePictureIndexFile(std::move(text), number, *pictures);
    return true;
  }
  if (Login_IsDistrictLevel()) return true;  // not every building has pictures
  WarningBox(
      Fmt("The Student Picture Description file could not be found ('\\%s').  Student Pictures will not be displayed.",
          name.c_str()));
  return false;
}

// A picture from another building belongs to a student who moved, unless somebody there has the same number.
const Picture* pictureOf(const StudentSummaryRecord& student) {
  const std::string id = PhotographersID(student);
  const auto [first, end] = loaded.pictures.equal_range(id);
  if (first == end) return nullptr;
  for (auto at = first; at != end; ++at)
    if (at->second.building == student.DbBuildingNumber) return &at->second;
  const auto ownsIt = [&](const StudentSummaryRecord& other) {
    return other.IsInUse && other.DbBuildingNumber == first->second.building && other.StuRefNum != student.StuRefNum &&
           PhotographersID(other) == id;
  };
  return std::ranges::any_of(MemoryList, ownsIt) ? nullptr : &first->second;
}
}  // namespace

bool LoadStudentPictureIndex(int vendor) {
  loaded = {sourceOf(vendor)};
  if (vendor == 0) return true;
  const auto data = DistrictDataFolder();
  bool found = data.has_value();
  for (int n = 1; data && n < BuildingCount; ++n)
    if (BuildingSelectedFlags[static_cast<std::size_t>(n)]) found &= readBuilding(*data, BuildingNumberAt(n));
  return found;
}

std::string PhotographersID(const StudentSummaryRecord& s) {
  if (!District_PhotosGoByStateId()) return std::to_string(s.StudentID);
  const std::string_view id = s.GeneralStateID;
  return std::string(id.substr(std::min(id.find_first_not_of('0'), id.size())));
}

std::string StudentPicture(const StudentSummaryRecord& student) {
  if (loaded.source != sourceOf(Preferences.PhotoVendor)) LoadStudentPictureIndex(Preferences.PhotoVendor);
  const Picture* picture = pictureOf(student);
  if (!picture) return "";
  const auto file = File_InFolder(picture->folder, picture->name);
  std::error_code unreadable;
  return file && fs::exists(*file, unreadable) ? file->string() : "";
}

void DrawStudentPicture(const StudentSummaryRecord& student, const Rect& box) {
  constexpr int dotsPerPixel = 10;
  const std::string picture = StudentPicture(student);
  const Point pixels = picture.empty() ? Point() : Image_Size(picture);
  if (pixels.x > 0)
    Draw_Image({box.left, box.top, std::min(box.right, box.left + dotsPerPixel * pixels.x),
                std::min(box.bottom, box.top + dotsPerPixel * pixels.y)},
               picture);
}
