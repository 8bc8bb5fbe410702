#include "foodservice/eligibility/eligibility_letter.h"

#include <memory>

#include "foodservice/eligibility/letter_page.h"
#include "foodservice/lunch_account.h"
#include "foodservice/status/contact_status.h"
#include "platform/phone_field.h"
#include "session/preferences.h"
#include "session/session.h"
#include "students/records/contacts.h"
#include "students/student_values.h"
#include "students/windows/contact_picker.h"

namespace {
using Letter = foodservice::EligibilityLetter;

constexpr ItemId printButton = 1, doneButton = 2, selectButton = 1061, applyButton = 1062, reasonsField = 1101,
                 dateField = 1102, hearingOfficialField = 1103, eligibilityOfficialField = 1107, parentBox = 2702;

constexpr struct {
  ItemId item;
  std::string Letter::*member;
  int longest;
} texts[] = {{reasonsField, &Letter::otherReasons, 255}, {hearingOfficialField, &Letter::hearingName, 60},
             {1104, &Letter::hearingPhone, 30},          {1105, &Letter::hearingStreet, 60},
             {1106, &Letter::hearingCityLine, 60},       {eligibilityOfficialField, &Letter::eligibilityName, 60},
             {1108, &Letter::eligibilityPhone, 30}};

Fields<Letter> letterFields() {
  std::vector<Field<Letter>> fields{
      Field_Popup(2701, 18100, &Letter::decision), Field_Date(dateField, &Letter::effectiveDate, {CurrentSchoolYear}),
      Field_Check(1001, &Letter::breakfastPrices), Field_Check(1002, &Letter::lunchPrices)};
  for (const auto& text : texts) {
    Field<Letter> field = Field_Text(text.item, text.member, text.longest + 1);  // for limitText
    const bool isPhone = text.member == &Letter::hearingPhone || text.member == &Letter::eligibilityPhone;
    fields.push_back(isPhone ? Field_Phone(std::move(field)) : std::move(field));
  }
  return Fields<Letter>(std::move(fields));
}

void limitText(ItemId hit) {
  for (const auto& text : texts) {
    if (hit != text.item || std::ssize(DlgItem_GetText(hit)) <= text.longest) continue;
    DlgItem_SetText(hit, DlgItem_GetText(hit).substr(0, static_cast<std::size_t>(text.longest)));
    WarningBox(Fmt("Please limit text to %d characters.", text.longest));
    DlgItem_SelectText(hit);
  }
}

Letter rememberedLetter() {
  return {.effectiveDate = Date_Today(),
          .breakfastPrices = !Preferences.LetterNoBreakfastPrices,
          .lunchPrices = !Preferences.LetterNoLunchPrices,
          .hearingName = Preferences.HearingName.str(),
          .hearingPhone = Preferences.HearingPhone.str(),
          .hearingStreet = Preferences.HearingStreet.str(),
          .hearingCityLine = Preferences.HearingCityLine.str(),
          .eligibilityName = Preferences.EligibilityName.str(),
          .eligibilityPhone = Preferences.EligibilityPhone.str()};
}

void remember(const Letter& letter) {
  Preferences.LetterNoBreakfastPrices = !letter.breakfastPrices;
  Preferences.LetterNoLunchPrices = !letter.lunchPrices;
  Preferences.HearingName = letter.hearingName;
  Preferences.HearingPhone = letter.hearingPhone;
  Preferences.HearingStreet = letter.hearingStreet;
  Preferences.HearingCityLine = letter.hearingCityLine;
  Preferences.EligibilityName = letter.eligibilityName;
  Preferences.EligibilityPhone = letter.eligibilityPhone;
}

void showItems(const Letter& letter) {
  const ContactRecord& parent = letter.parent;
  const bool chosen = parent.FamRefNum != 0;
  DlgItem_SetText(
      parentBox,
      chosen ? FormatContactName(parent) + "\n" + parent.Address.str() + "\n" + FormatCityStateZip(parent) : "\n\n");
  DlgItem_SetText(applyButton, letter.status() == 'F'   ? "&Make Dependents 'Free'"
                               : letter.status() == 'R' ? "&Make Dependents 'Reduced'"
                                                        : "&Make Dependents 'Paying'");
  DlgItem_Enable(applyButton, chosen && letter.effectiveDate);
  DlgItem_Enable(printButton, chosen);
  DlgItem_Enable(reasonsField, letter.decision == Letter::DeniedOtherwise);
}

// A family that disagrees must know whom to ask, and an approved one must know what its children pay.
bool confirmIncomplete(const Letter& letter, std::span<const int> children) {
  const std::string unlisted =
      Fmt("lists no children, since none has %s meals yet", letter.status() == 'F' ? "free" : "reduced price");
  const struct {
    bool isLacking;
    std::string_view text;
    ItemId item;
  } lacks[] = {{Str_Trim(letter.hearingName).empty(), "names no hearing official", hearingOfficialField},
               {Str_Trim(letter.eligibilityName).empty(), "is signed by nobody", eligibilityOfficialField},
               {letter.listsChildren() && children.empty(), unlisted, applyButton}};
  std::string all;
  ItemId first = 0;
  for (const auto& lack : lacks) {
    if (!lack.isLacking) continue;
    Str_AppendTo(all, " and ", lack.text);
    if (!first) first = lack.item;
  }
  if (all.empty() || Alert_Question(Alert::YesNo, {Fmt("The letter %s.  Do you want to print it anyway?",
                                                       all.c_str())}) == Answer::Yes)
    return true;
  DlgItem_SelectText(first);
  return false;
}

void chooseParent(Letter& letter) {
  letter.parent = {};
  showItems(letter);
  std::uint32_t famRefNum = 0;
  if (SelectAContactDialog("", famRefNum) && famRefNum &&
      ReadContact(famRefNum, false, letter.parent) == Access::Failed)
    letter.parent = {};
}
}  // namespace

void EligibilityLetterDialog() {
  const auto prices = std::make_unique<MealPricesRecord>();
  if (!MayChangeLunch() || !MayChangeLunchStatus() || !OpenFoodService() || !ReadMealPrices(*prices)) return;
  Letter letter = rememberedLetter();
  const DlgScope dialog(356);
  Fields<Letter> fields = letterFields();
  fields.Show(letter);
  showItems(letter);
  DlgItem_SelectText(dateField);
  Win_Show(dialog);
  chooseParent(letter);
  for (;;) {
    showItems(letter);
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, letter)) continue;
    limitText(hit);
    if (hit == doneButton) return remember(letter);
    if (letter.decision != Letter::DeniedOtherwise && !letter.otherReasons.empty()) {
      letter.otherReasons.clear();
      fields.Show(letter);
    }
    if ((hit == applyButton || hit == printButton) && !ReadMealPrices(*prices)) continue;  // as they are now
    if (hit == applyButton && letter.effectiveDate)
      ChangeContactStudentsLunchStatus(letter.status(), letter.effectiveDate, *prices, letter.parent.FamRefNum);
    if (hit == printButton) {
      const auto children = foodservice::childrenInLetter(letter);
      if (!children || !confirmIncomplete(letter, *children)) continue;
      foodservice::previewEligibilityLetter(letter, *children, *prices);
    }
    if (hit == printButton || hit == selectButton) chooseParent(letter);
  }
}
