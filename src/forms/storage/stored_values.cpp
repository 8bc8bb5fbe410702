#include "forms/storage/stored_values.h"

#include <tinyxml.h>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace forms {
namespace {

std::string toText(std::string_view value) { return Str_TrimTrailing(value); }
std::string toText(int value) { return std::to_string(value); }
std::string toText(char value) { return value ? std::string(1, value) : ""; }
std::string toText(bool value) { return value ? "Y" : "N"; }
template <std::size_t N>
void fromText(FixedText<N>& member, std::string_view text) {
  member = Str_TrimTrailing(text);
}
void fromText(int& member, std::string_view text) { member = NumberOf(text); }
void fromText(char& member, std::string_view text) { member = text.empty() ? '\0' : text.front(); }
void fromText(bool& member, std::string_view text) { member = text.starts_with('Y') || text.starts_with('y'); }

// One member of a part of the item, such as `sb`.
template <auto part, auto member>
StoredValue value(const char* element, std::span<const Word> words = {}) {
  return {element, [](const FormItem& item) { return toText(item.*part.*member); },
          [](FormItem& item, std::string_view text) { fromText(item.*part.*member, text); }, words};
}

constexpr Word any[] = {{"", "Any"}};
constexpr Word figures[] = {{"P", "Present"}, {"A", "Absent"}, {"T", "Tardy"}};
constexpr Word absenceTypes[] = {{"E", "Exc"}, {"U", "Unex"}, {"B", "Both"}};
constexpr Word styles[] = {{"2", "Checkbox"}, {"1", "ResultID"}};

std::string translated(std::span<const Word> words, const char* Word::*from, const char* Word::*to, std::string text) {
  for (const Word& word : words)
    if (!Str_CompareNoCase(word.*from, text)) return word.*to;
  return words.size() > 1 ? words.back().*to : text;
}

std::vector<StoredKind> makeKinds() {
  constexpr auto sb = &FormItem::sb;
  constexpr auto days = &FormItem::attendance;
  const StoredValue area = value<sb, &SBKey::area>("SubjectAreaID");
  const StoredValue standard = value<sb, &SBKey::standard>("StandardID");
  const StoredValue group = value<sb, &SBKey::group>("BenchmarkGroupID");
  const StoredValue benchmark = value<sb, &SBKey::benchmark>("BenchmarkID");
  const StoredValue instance = value<sb, &SBKey::instance>("BenchmarkInstanceID", any);
  const StoredValue ofStandard = value<sb, &SBKey::instance>("StandardInstanceID", any);
  const StoredValue term = value<sb, &SBItemReference::term>("Term", any);
  const StoredValue style = value<sb, &SBItemReference::style>("Style", styles);
  const StoredValue isStandard = value<sb, &SBItemReference::isStandard>(nullptr);
  const StoredValue figure = value<days, &AttendanceCriteria::figure>("AbsenceChoice", figures);
  const StoredValue type = value<days, &AttendanceCriteria::type>("ExcusedChoice", absenceTypes);
  const StoredValue ofDays = value<days, &AttendanceCriteria::term>("Term", any);
  const StoredValue ofCourses = value<&FormItem::courses, &CourseSelection::term>("Term", any);
  const std::vector<StoredValue> benchmarkName = {area, standard, group, benchmark}, standardName = {area, standard},
                                 benchmarkResult = {area, standard, group, benchmark, instance, term, style},
                                 standardResult = {area, standard, ofStandard, term, style},
                                 comment = {area, standard, group, benchmark, instance, term, isStandard},
                                 result = {area, standard, group, benchmark, instance, term, isStandard, style};
  return {{"benchmarkName", benchmarkName, comment},
          {"benchmarkResult", benchmarkResult, result},
          {"benchmarkComment", benchmarkResult, comment},
          {"standardName", standardName, comment, true},
          {"standardResult", standardResult, result, true},
          {"standardComment", standardResult, comment, true},
          {"att", {figure, type, ofDays}, {figure, type, ofDays}},
          {"courseName", {}, {ofCourses}, false, true},
          {"courseGrade", {ofCourses}, {ofCourses}, false, true},
          {"courseTeacher", {}, {ofCourses}, false, true},
          {"courseComment", {ofCourses}, {ofCourses}, false, true}};
}

const StoredKind* kindOfTag(std::string_view tag) {
  static const std::vector<StoredKind> kinds = makeKinds();
  return &*std::ranges::find(kinds, tag, &StoredKind::tag);
}

constexpr struct {
  const FormType* type;
  int kind;
  const char* tag;
} storedKinds[] = {
    {&ReportCardForms, 94, "att"},       {&SnBForms, 21, "benchmarkName"}, {&SnBForms, 22, "benchmarkResult"},
    {&SnBForms, 23, "benchmarkComment"}, {&SnBForms, 24, "standardName"},  {&SnBForms, 25, "standardResult"},
    {&SnBForms, 26, "standardComment"},  {&SnBForms, 27, "att"},           {&SnBForms, 30, "courseName"},
    {&SnBForms, 31, "courseGrade"},      {&SnBForms, 32, "courseTeacher"}, {&SnBForms, 33, "courseComment"}};
constexpr Word fieldTags[] = {{"BEN_RESULT", "benchmarkResult"},
                              {"BEN_COMMENT", "benchmarkComment"},
                              {"STD_RESULT", "standardResult"},
                              {"STD_COMMENT", "standardComment"}};

}  // namespace

const StoredKind* FindStored(const FormType& type, const FormItem& item) {
  if (item.kind == type.group) {
    for (const Word& field : fieldTags)
      if (!Str_CompareNoCase(field.code, item.group.field)) return kindOfTag(field.word);
    return nullptr;
  }
  for (const auto& stored : storedKinds)
    if (stored.type == &type && stored.kind == item.kind) return kindOfTag(stored.tag);
  return nullptr;
}

void WriteValues(TiXmlElement& e, const FormItem& item, const StoredKind& kind) {
  for (const StoredValue& value : kind.document)
    AddElement(e, value.element, translated(value.words, &Word::code, &Word::word, value.code(item)));
  if (!kind.courses || item.courses.numbers.empty()) return;
  TiXmlElement& numbers = AddElement(e, "CourseNums");
  for (const int number : item.courses.numbers) AddElement(numbers, "CourseNum", std::to_string(number));
}

void ReadValues(const TiXmlElement& e, FormItem& item, const StoredKind& kind) {
  for (const StoredValue& value : kind.document)
    value.setCode(item, translated(value.words, &Word::word, &Word::code, CodeOf(e.FirstChildElement(value.element))));
  item.sb.isStandard = kind.standard;
  const TiXmlElement* numbers = kind.courses ? e.FirstChildElement("CourseNums") : nullptr;
  const TiXmlElement* number = numbers ? numbers->FirstChildElement("CourseNum") : nullptr;
  for (; number; number = number->NextSiblingElement()) AddCourse(item.courses, NumberOf(CodeOf(number)));
}

void AddCourse(CourseSelection& courses, int number) {
  if (number >= 1 && number <= 599 && courses.numbers.size() < CourseSelection::Most) courses.numbers.push_back(number);
}

TiXmlElement& AddElement(TiXmlNode& parent, const std::string& name) {
  return *parent.InsertEndChild(TiXmlElement(name))->ToElement();
}
void AddElement(TiXmlNode& parent, const std::string& name, std::string_view text) {
  AddText(AddElement(parent, name), text);
}

void AddText(TiXmlElement& e, std::string_view text) { e.InsertEndChild(TiXmlText(std::string(text))); }

std::string TextOf(const TiXmlElement* e) {
  const char* text = e ? e->GetText() : nullptr;
  return text ? text : "";
}

std::string CodeOf(const TiXmlElement* e) {
  const std::string text = TextOf(e);
  const auto first = text.find_first_not_of(" \t\r\n"), last = text.find_last_not_of(" \t\r\n");
  return first == std::string::npos ? "" : text.substr(first, last - first + 1);
}

int NumberOf(std::string_view text) {
  using Limits = std::numeric_limits<std::int16_t>;
  return static_cast<int>(
      std::clamp<long>(std::strtol(std::string(text).c_str(), nullptr, 10), Limits::min(), Limits::max()));
}

}  // namespace forms
