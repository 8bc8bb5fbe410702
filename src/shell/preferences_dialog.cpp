// File > Preferences: what this workstation remembers.
#include "exports/photo_export.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/fields.h"
#include "platform/lists.h"
#include "session/preferences.h"
#include "shell/shell.h"
#include "students/records/student_pictures.h"

namespace {
constexpr ItemId scheduleSort = 2401, courseSort = 2403, photographs = 2701, showPicture = 1001, labelMargin = 1101,
                 folders = 2601, clearFolder = 1061, checkNow = 1062, createPhotoFile = 1063, lastCheck = 2501;
constexpr int photoVendors = 60100;  // a choice list only for this dialog

struct Choices {
  int schedules = 1, courses = 1, photos = 1;
  std::int16_t labelMargin = 0;
  bool picture = false;
  bool operator==(const Choices&) const = default;
};

struct SavedFolder {
  int id;
  std::string use, path;
};

std::vector<SavedFolder> savedFolders() {
  std::vector<SavedFolder> found;
  for (const int group : {1000, 1100, 1200})
    for (int id = group; id < group + 20; ++id)
      if (const auto folder = OpenResourceFile.folder(id))
        found.push_back({id,
                         group == 1000   ? "SQL data, " + OpenResourceFile.name(id)
                         : group == 1200 ? "Attendance drop folder"
                                         : "Output files",
                         Text_FromUtf8(folder->string())});
  return found;
}

void showLastCheck() {
  const Seconds1904 last = Preferences.LastUpdateCheck;
  DlgItem_SetText(lastCheck, last ? "Last checked " + Date_ToText(last, true) : "Never checked");
}
}  // namespace

void PreferencesCommand() {
  const DlgScope dialog(219);
  Popup_Menu(photoVendors).items = {"None", "Lifetouch", "Herff Jones", "Jostens"};
  Choices choices{Preferences.ScheduleSort + 1, Preferences.CourseSort + 1, Preferences.PhotoVendor + 1,
                  Preferences.LabelTopMargin, Preferences.ShowPictureWindow != 0};
  Fields<Choices> fields(
      {Field_Radio(scheduleSort, 2, &Choices::schedules), Field_Radio(courseSort, 2, &Choices::courses),
       Field_Popup(photographs, photoVendors, &Choices::photos), Field_Check(showPicture, &Choices::picture),
       Field_Number(labelMargin, &Choices::labelMargin, 1, 3000,
                    "Enter the margin in thousandths of an inch, from 1 to 3000.")});
  RowList<SavedFolder> list(folders, {{"Used for", 24, Align::Left, [](const auto& f) { return f.use; }},
                                      {"Folder", 0, Align::Left, [](const auto& f) { return f.path; }}});
  List_SetNone(list, "No folders saved yet.");
  list.Show(savedFolders());
  fields.Show(choices);
  showLastCheck();
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(clearFolder, list.Selected() != nullptr);
    DlgItem_Enable(createPhotoFile, choices.photos > 1);
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, choices)) continue;
    if (hit == Cancel) return;
    if (hit == clearFolder && list.Selected()) {
      OpenResourceFile.remove(list.Selected()->id);
      list.Show(savedFolders());
    }
    if (hit == checkNow) {
      SoftwareUpdateCheck();
      showLastCheck();
    }
    if (hit == createPhotoFile) ExportPhotoData();
    if (hit != OK) continue;
    Preferences.ScheduleSort = static_cast<std::int16_t>(choices.schedules - 1);
    Preferences.CourseSort = static_cast<std::int16_t>(choices.courses - 1);
    if (choices.photos - 1 != Preferences.PhotoVendor && !LoadStudentPictureIndex(choices.photos - 1))
      choices.photos = 1;
    Preferences.PhotoVendor = static_cast<std::int16_t>(choices.photos - 1);
    Preferences.ShowPictureWindow = choices.picture && choices.photos > 1;
    Preferences.LabelTopMargin = choices.labelMargin;
    return;
  }
}
