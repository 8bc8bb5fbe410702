#pragma once
// What stored forms keep of an item besides its position and looks, described once for the documents and for the lines
// of the older text.
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "forms/form_items.h"

class TiXmlElement;
class TiXmlNode;

namespace forms {

struct Word {
  const char *code, *word;  // in record and line; in the document
};
struct StoredValue {
  const char* element;  // null: only the line has it
  std::string (*code)(const FormItem&);
  void (*setCode)(FormItem&, std::string_view);
  std::span<const Word> words = {};  // if there are several, the last one also stands for anything else
};
struct StoredKind {
  std::string_view tag;  // of the line
  std::vector<StoredValue> document, line;
  bool standard = false;  // false: a benchmark
  bool courses = false;   // their numbers follow
};
const StoredKind* FindStored(const FormType&, const FormItem&);  // null: only position and looks are stored
void WriteValues(TiXmlElement&, const FormItem&, const StoredKind&);
void ReadValues(const TiXmlElement&, FormItem&, const StoredKind&);
void AddCourse(CourseSelection&, int number);  // ignores an invalid number, or one too many

// An attendance summary is one item here and in the document, but as many lines as it has values.
struct SummaryKind {
  int kind;
  const char* tag;
  bool byPeriod;         // false: by half days
  std::int16_t counted;  // 1 absences, 2 tardies, 3 both
};
extern const std::array<SummaryKind, 6> SummaryKinds;            // in the order of the document
extern const std::array<const char*, SummaryParts> SummaryKeys;  // in the lines
const SummaryKind* FindSummary(const FormType&, int kind);
void WriteSummary(TiXmlElement&, const FormItem&, const SummaryKind&);
void ReadSummary(const TiXmlElement&, FormItem&, const SummaryKind&);

TiXmlElement& AddElement(TiXmlNode& parent, const std::string& name);
void AddElement(TiXmlNode& parent, const std::string& name, std::string_view text);
void AddText(TiXmlElement&, std::string_view);
std::string TextOf(const TiXmlElement*);  // as it was written; empty without element or text
std::string CodeOf(const TiXmlElement*);  // without white space around it, so that documents written by hand load
int NumberOf(std::string_view);           // the whole number that the text begins with, or 0; limited to 16 bits

}  // namespace forms
