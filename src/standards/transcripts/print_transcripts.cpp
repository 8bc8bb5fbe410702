#include "standards/transcripts/print_transcripts.h"

#include "platform/dialogs.h"
#include "session/rights.h"
#include "standards/transcripts/transcript.h"
#include "students/windows/which_students.h"

namespace {
enum : ItemId { selectForm = 1063, customChoice = 2405, formName = 2506 };
constexpr ItemId onlyForStudentInformation[] = {1001, 1002, 1003, 1064};

struct Options {
  StudentSelection students{.keepOrder = true};
  std::string form;
};

std::optional<Options> askOptions(const SBCardForms& forms) {
  const DlgScope dialog(393);
  Win_SetTitle(dialog, "Print Standards and Benchmarks Transcripts");
  for (const ItemId item : onlyForStudentInformation) DlgItem_Hide(item);
  DlgItem_Enable(customChoice, false);
  DlgItem_Enable(selectForm, forms.choose != nullptr);
  DlgItem_SetText(formName, "");
  Options options;
  WhichStudents students(UsualWhichItems, options.students);
  students.SelectField();
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (students.Accept(hit)) continue;
    if (hit == selectForm) {
      options.form = forms.choose();
      DlgItem_SetText(formName, options.form);
    }
    if (hit == OK && students.Complete()) return options;
  }
}
}  // namespace

void PrintSBTranscripts(const SBCardForms& forms) {
  if (!MayRead(Right::StandardsAndBenchmarks)) return;
  const std::optional<Options> options = askOptions(forms);
  const std::vector<int> students = options ? SelectStudents(options->students) : std::vector<int>();
  const std::optional<SBTranscriptRun> run = students.empty() ? std::nullopt : SBTranscriptRun::load(students);
  if (!run) return;
  if (options->form.empty())
    standards::PreviewTranscripts(*run);
  else if (forms.preview(*run) == Printed::TextFile)
    standards::WriteTranscriptTexts(*run);
}
