#include "session/codes/language_codes.h"

#include <utility>
#include <vector>

#include "platform/alerts.h"
#include "platform/files.h"
#include "platform/text.h"
#include "session/codes/iso_languages.h"
#include "sql/tables/Sql_Students.h"

namespace {
constexpr const char* FileName = "Languages.csv";

struct Language {
  int number = 0;  // 0 or an empty text: unknown
  std::string isoCode = {}, name = {};
};

const Language english{EnglishLanguageCode, "eng"};
const std::vector<Language> builtInNumbers = {{10, "abk"}, english, {4170, "som"}, {9999, "qaa"}};
const std::vector<Language> builtInMinnesota = {{1, "", "Afrikaans"}, {11, "", "English"},      {20, "", "Hmong"},
                                                {45, "", "Spanish"},  {52, "", "Not Specific"}, {69, "", "Somali"},
                                                {166, "", "Zulu"},    {405, "", "Zuni"}};
std::vector<Language> ofDistrict;

template <class Value, class Member>
const Language* findIn(const std::vector<Language>& languages, const Value& value, Member member) {
  const auto found = std::ranges::find(languages, value, member);
  return found == languages.end() ? nullptr : &*found;
}

// Minnesota's file has NativeLanguage's numbers, which are different.
template <class Value, class Member>
const Language* numbered(const Value& value, Member member) {
  if (const Language* builtIn = findIn(builtInNumbers, value, member)) return builtIn;
  return StateSelector == Minnesota ? nullptr : findIn(ofDistrict, value, member);
}

Language ofIsoCode(const std::string& isoCode) {
  const Language* known = isoCode.empty() ? nullptr : numbered(isoCode, &Language::isoCode);
  return known ? *known : Language{.isoCode = isoCode};
}

Language ofNumber(int number) {
  const Language* known = numbered(number, &Language::number);
  return known ? *known : Language{number};
}

// Two bytes hold the language: a number or a key, marked by the top bit of the second byte, or two letters.
constexpr int NumberMark = 0x80;

Language languageOf(const StudentSummaryRecord& s) {
  if (!s.IsIaOrSdLanguageSelect) return english;
  if (s.IaOrSdLanguageChar2 & NumberMark) {
    const int stored = (s.IaOrSdLanguageChar2 - NumberMark) * 256 + s.HomeLanguage;
    return stored == 0                 ? english
           : stored < FirstLanguageKey ? ofNumber(stored)
                                       : ofIsoCode(IsoLanguages().text(stored));
  }
  if (s.HomeLanguage <= ' ') return english;
  const std::string letters{static_cast<char>(s.HomeLanguage), static_cast<char>(s.IaOrSdLanguageChar2)};
  const auto rows = IsoLanguages().rows;
  const auto row = std::ranges::find_if(rows, [&](const CodeRow& r) { return r.second == letters; });
  return row == rows.end() ? Language{} : ofIsoCode(row->text);
}

void store(StudentSummaryRecord& s, int numberOrKey) {
  s.IsIaOrSdLanguageSelect = numberOrKey > 0;
  if (numberOrKey <= 0) return;
  s.IaOrSdLanguageChar2 = static_cast<std::uint8_t>(numberOrKey / 256 | NumberMark);
  s.HomeLanguage = static_cast<std::uint8_t>(numberOrKey % 256);
}

std::string lowerCase(std::string_view text) {
  std::string lower = Str_Trim(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
  return lower;
}

int stateNumber(std::string_view text) {  // 0: not a state's number
  const int number = Num_FromText(text);
  return number > 0 && number < FirstLanguageKey ? number : 0;
}

bool isTypedAsIsoCode() { return StateSelector == Iowa || StateSelector == Wisconsin; }

std::optional<Language> ofLine(std::vector<std::string> fields) {
  fields.resize(3);
  const std::string number = Str_Trim(fields[0]);
  const Language language{stateNumber(number), lowerCase(fields[1]), Str_Trim(fields[2])};
  const bool isCode = language.isoCode.size() == 3 &&
                      std::ranges::all_of(language.isoCode, [](char c) { return c >= 'a' && c <= 'z'; });
  if (!Str_IsDigits(number) || language.number == 0 || (!isCode && !language.isoCode.empty())) return {};
  return language;
}
}  // namespace

void LoadStateLanguages(const std::filesystem::path& folder) {
  ofDistrict.clear();
  std::string bytes;
  const OSErrorCode error = File_ReadAll(folder / FileName, bytes);
  if (error == notFound) return;
  if (error != noErr) return WarningBox(Fmt("%s can't be read, and is not used.", FileName));

  std::vector<Language> read;
  TextReader reader(Text_FromUtf8(bytes));
  std::vector<std::string> fields;
  for (int line = 1; reader.row(fields, ','); ++line) {
    const bool isHeading = line == 1 && fields.size() > 1 && Num_FromText(fields[0]) == 0;
    if (isHeading || std::ranges::all_of(fields, [](const std::string& f) { return Str_Trim(f).empty(); })) continue;
    const auto language = ofLine(fields);
    if (!language)
      return WarningBox(
          Fmt("%s is not used: line %d must have a number from 1 to 9999, an ISO code of three letters "
              "or none, and a name, with commas between them.",
              FileName, line));
    read.push_back(*language);
  }
  ofDistrict = std::move(read);
}

std::optional<int> LanguageCodeOfStudent(const StudentSummaryRecord& s) {
  const int number = languageOf(s).number;
  return number ? std::optional(number) : std::nullopt;
}

std::optional<std::string> LanguageIsoCodeOfStudent(const StudentSummaryRecord& s) {
  const std::string code = languageOf(s).isoCode;
  return code.empty() ? std::nullopt : std::optional(code);
}

std::string LanguageNameOfStudent(const StudentSummaryRecord& s) {
  const Language language = languageOf(s);
  const CodeList& list = IsoLanguages();
  const int position = list.indexOfText(language.isoCode);
  return position ? list.shown(position) : language.name;
}

std::string LanguageNumberText(const StudentSummaryRecord& s) {
  const int number = languageOf(s).number;
  return number ? std::to_string(number) : "";
}

void WarnOfUnknownLanguages(std::span<const StudentSummaryRecord* const> students, LanguageFiledAs filed) {
  constexpr int mostNamed = 10;
  const bool asNumber = filed == LanguageFiledAs::Number;
  std::string names;
  int count = 0;
  for (const StudentSummaryRecord* s : students) {
    const Language language = languageOf(*s);
    if (asNumber ? language.number != 0 : !language.isoCode.empty()) continue;
    if (++count > mostNamed) continue;
    const std::string known = language.number ? std::to_string(language.number) : LanguageNameOfStudent(*s);
    names += Fmt("\n%s, %s (#%d): %s", s->LastName.c_str(), s->FirstName.c_str(), s->StudentID,
                 known.empty() ? "?" : known.c_str());
  }
  if (count > mostNamed) names += Fmt("\nand %d more", count - mostNamed);
  if (count)
    WarningBox(
        Fmt("The %s of these students' language is not known, and is missing from the file. Enter it in Edit "
            "Student Data, or add the language to %s.\n%s",
            asNumber ? "state's number" : "ISO code", FileName, names.c_str()));
}

bool IsLanguageCode(std::string_view typed) {
  const std::string code = lowerCase(typed);
  if (code.empty()) return true;
  if (isTypedAsIsoCode()) return IsoLanguages().ofText(code) != 0;
  const int number = Str_IsDigits(code) ? stateNumber(code) : 0;
  const auto isIn = [=](const std::vector<Language>& languages) {
    return findIn(languages, number, &Language::number) != nullptr;
  };
  return number && (ofDistrict.empty() || isIn(ofDistrict) ||
                    isIn(StateSelector == Minnesota ? builtInMinnesota : builtInNumbers));
}

std::string LanguageCodeRefusal() {
  return isTypedAsIsoCode() ? "Enter the ISO code of a language: three letters, such as eng."
                            : "Enter the state's number of a language.";
}

void SetStudentLanguageFromIsoCode(std::string_view isoCode, StudentSummaryRecord& s) {
  const Language language = ofIsoCode(lowerCase(isoCode));
  store(s, language.number ? language.number : IsoLanguages().ofText(language.isoCode));
}

void SetStudentLanguageFromText(std::string_view code, StudentSummaryRecord& s) {
  if (StateSelector == Iowa) return SetStudentLanguageFromIsoCode(code, s);
  store(s, stateNumber(code));
}

std::string LanguageLettersOfStudent(const StudentSummaryRecord& s) {
  if (!s.IsIaOrSdLanguageSelect) return "";
  if (!(s.IaOrSdLanguageChar2 & NumberMark))
    return Str_Trim(std::string{static_cast<char>(s.HomeLanguage), static_cast<char>(s.IaOrSdLanguageChar2)});
  const CodeList& list = IsoLanguages();
  const auto row = std::ranges::find(list.rows, languageOf(s).isoCode, &CodeRow::text);
  return row == list.rows.end() ? "" : row->second;
}

bool SetStudentLanguageFromLetters(std::string letters, StudentSummaryRecord& s) {
  letters = Str_UpperCopy(letters);
  if (!letters.empty() && !std::ranges::count(IsoLanguages().rows, letters, &CodeRow::second)) return false;
  s.IsIaOrSdLanguageSelect = !letters.empty();
  if (letters.empty()) return true;
  s.HomeLanguage = static_cast<std::uint8_t>(letters[0]);
  s.IaOrSdLanguageChar2 = static_cast<std::uint8_t>(letters[1]);
  return true;
}

std::string LanguageNameForIsoCode(std::string_view isoCode) {
  return IsoLanguages().desc(IsoLanguages().ofText(isoCode));
}

std::string LanguageNameForStudentCode(std::string_view code) {
  if (StateSelector == Wisconsin) return LanguageNameForIsoCode(code);
  if (StateSelector != Minnesota) return "Unknown";
  for (const std::vector<Language>* languages : {&std::as_const(ofDistrict), &builtInMinnesota})
    if (const Language* found = findIn(*languages, Num_FromText(code), &Language::number);
        found && !found->name.empty())
      return found->name;
  return "Unknown";
}
