#include "scheduling/conflicts/analysis_options.h"

#include "platform/ask_options.h"
#include "scheduling/scheduler/run_options.h"
#include "session/admin_info.h"
#include "session/preferences.h"

namespace scheduling {
namespace {
using Options = ConflictAnalysisOptions;
constexpr int form = 102;
constexpr ItemId aidOptions = 2506;

std::optional<Options> lastAidOptions;

bool ask(Dialog dialog, std::vector<Field<Options>> fields, Options& options) {
  options.frame = lastTimeFrame();
  fields.push_back(Field_Radio(2401, 4, &Options::frame));
  if (!Dlg_AskOptions(dialog, std::move(fields), options)) return false;
  Preferences.SchedTimeFrame = options.frame;
  return true;
}
}  // namespace

std::optional<TimeFrame> ConflictAnalysisOptionsDialog() {
  const DlgScope dialog(form);
  DlgItem_Hide(aidOptions);
  Options options;
  return ask(dialog, {}, options) ? std::optional(options.frame) : std::nullopt;
}

std::optional<Options> SchedulingAidOptionsDialog() {
  const DlgScope dialog(form);
  Win_SetTitle(dialog, "Scheduling Aid");
  Options options;
  options.autoMode = lastAidOptions && lastAidOptions->autoMode;
  options.teacherLoadLimit = lastAidOptions ? lastAidOptions->teacherLoadLimit : LastPeriodNumber * 73 / 100;
  if (!ask(dialog,
           {fromGrade(), toGrade(), Field_Check(1001, &Options::autoMode),
            Field_Number(1103, &Options::teacherLoadLimit, 0, std::numeric_limits<std::int16_t>::max())},
           options))
    return {};
  lastAidOptions = options;
  return options;
}
}  // namespace scheduling
