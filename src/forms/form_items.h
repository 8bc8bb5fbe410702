#pragma once
// A designed form: a page with up to 1000 items, and the catalog of what such items can be. There are three types of
// forms, each a FormType: what differs between them is data here, not code elsewhere. Positions are in design units,
// 1/72 inch, from the paper's top left corner.
#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw.h"
#include "reports/unseen.h"
#include "session/rights.h"
#include "sql/tables/Sql_SB.h"
#include "sql/tables/Sql_Templates.h"

class CustomFieldSet;
class SBDefinitions;
struct Form;
struct FormItem;
struct FormValues;

constexpr int MaxFormItems = 1000, FormUnitsPerInch = 72;
constexpr int FormMargin = FormUnitsPerInch / 4;  // along the paper's edges, where printers don't print

enum : int { AlignedLeft = -2, AlignedRight = -1, AlignedDefault = 0, AlignedCenter = 1 };  // as stored

// Contact blocks and class tables are groups: a box, and the items in it that repeat for each contact or course.
struct GroupPart {
  int id = 0, type = 0;  // type: which contacts, or how the year is graded
  std::string field;     // "BOX", "TXT", "LINE", or what the item shows
  bool operator==(const GroupPart&) const = default;
};

// An empty term or instance means any.
struct SBItemReference : SBKey {
  enum : int { AsSymbol = 1, AsCheckbox = 2 };
  FixedText<2> term;
  bool isStandard = false;
  int style = AsSymbol;  // how a result is shown
  bool operator==(const SBItemReference&) const = default;
};
struct AttendanceCriteria {
  char figure = 0, type = 0;  // P present, A absent, T tardy; E excused, U unexcused, B both
  FixedText<2> term;
  bool operator==(const AttendanceCriteria&) const = default;
};
struct CourseSelection {
  static constexpr std::size_t Most = 30;
  std::vector<int> numbers;
  FixedText<2> term;
  bool operator==(const CourseSelection&) const = default;
};

// What an attendance summary counts and shows. All values are texts, empty when a stored form lacks them.
enum SummaryPart {
  SummaryFlags,  // "Y" or "N" each: the summary, the days one by one, full days only
  SummaryBeginDay,
  SummaryEndDay,
  SummaryCompare,  // "1" at most, "2" at least, "3" exactly
  SummaryCount,    // "2.0"
  SummaryExcused,  // "1" excused, "2" unexcused, "3" both
  SummaryPeriod,   // "1": all of them; otherwise the period plus 2
  SummaryCountBy,  // "1" all periods together, "2" any one period
  SummaryReasons,  // 100 times "0" or "1"
  SummaryParts
};

struct FormItem {
  int kind = -1;  // number of its ItemKind; -1: the slot is free
  Rect rect;
  LogFont font;
  int pointSize = 9, alignment = AlignedDefault, frame = 0;
  int value1 = 0, value2 = 0;       // stored, but not used
  std::optional<std::string> text;  // if none, the kind's label is shown
  GroupPart group;
  int customField = 0;  // its CustomFieldNum
  SBItemReference sb;
  AttendanceCriteria attendance;
  CourseSelection courses;
  std::array<std::string, SummaryParts> summary;
  bool operator==(const FormItem&) const = default;
};

struct ItemKind {
  int number, width;                                  // width: of a new item, in characters
  const char *name, *label = nullptr;                 // stored, and shown as a choice; on the surface, if different
  std::string (*value)(const FormValues&) = nullptr;  // on paper
  std::string (*fixed)() = nullptr;                   // on paper, the same for everybody: blank forms have it too
  Right right = Right::None;
  bool (*known)() = nullptr;                          // among kinds that share a name, the one that stored forms mean
  bool (*offered)() = nullptr;                        // among the choices
  bool retired = false;                               // dropped from stored forms
  const char* text = nullptr;                         // for kinds whose words the user types: those of a new item
  std::string (*surface)(const FormItem&) = nullptr;  // instead of the label
  std::string (*lookUp)(const Form&, const FormItem&) = nullptr;        // the name of its benchmark, standard or course
  std::string (*whose)(const Form&, const FormItem&) = nullptr;         // what a result is for; it shows only its term
  bool (*step)(const Form&, FormItem& copy, bool right) = nullptr;      // makes a copy show what's next. False: nothing
  std::string (*chosen)(const FormValues&, const FormItem&) = nullptr;  // on paper, from what was chosen for the item
  bool result = false;                                                  // of a benchmark or standard
  bool flat = false;                                                    // as high as a line is thick
};

struct FormType {
  const char* title;  // of the designer's window
  const char* root;   // of the stored document
  TemplateTable table;
  int settingsKind;  // of the older storage, among the report settings
  int sizeSlot;      // of the designer's window, in the preferences
  std::span<const ItemKind> kinds;
  int text, line, rectangle;
  int mailingLabel = -1, group = -1, customField = -1, attendance = -1;  // -1: there is none
  int mostCustomFields = 0;
  double gapX = 0, gapY = 0;   // between the repeats of a group, in inches
  int repeatedTypes = 0;       // groups whose type is below this number repeat
  int mostRepeats = 10;        // a student's contacts
  bool exchangesEdges = true;  // if stored in reverse order. False: such an item gets no size
};
extern const FormType StuInfoForms, ReportCardForms, SnBForms;
constexpr const char* CustomFieldKind = "<<Custom Field %d>>";

struct FormLayout {               // what the user lays out
  std::vector<FormItem> items;    // by slot: later ones are drawn over earlier ones
  Unseen<FormItem> unseen;        // neither shown nor printed, but stored
  int orientation = 1, size = 1;  // 2: landscape; 2: legal
  bool operator==(const FormLayout&) const = default;
};

struct Form : FormLayout {
  explicit Form(const FormType& of) : type(of) {}
  const FormType& type;
  std::string name;
  bool untitled = true, changed = false;
  bool older = false;                            // stored as a text
  std::string macPageSetup, winPageSetup;        // kept by the older storage
  const CustomFieldSet* customFields = nullptr;  // of the open building; none: the form can't have any
  const SBDefinitions* definitions = nullptr;    // none: no benchmark or standard has a name
};

const ItemKind* FindKind(const FormType&, int number);

struct FormChoice {
  const ItemKind* kind;
  int customField = 0;
  std::string name;
};
std::vector<FormChoice> FormChoices(const Form&);  // what the user may place: depends on state, rights and building

std::string SurfaceText(const Form&, const FormItem&);
bool IsTextItem(const FormType&, const FormItem&);  // its words are typed in place
bool IsBox(const FormType&, const FormItem&);       // of a group
bool IsLine(const FormType&, const FormItem&);      // also in a group
bool IsCheckbox(const FormType&, const FormItem&);  // a result that is shown as one
int SlotsOf(const FormItem&);
int UsedSlots(const Form&);
Rect PaperRect(const Form&);
// Items print a tenth of an inch below their position, because forms in use were laid out that way. PaperInItems is the
// paper in the items' coordinates, where it begins that much higher.
constexpr int FormPrintsBelow = 7;
Rect PaperInItems(const Form&);
inline Rect moved(const Rect& r, int dx, int dy) { return {r.left + dx, r.top + dy, r.right + dx, r.bottom + dy}; }
// Call after opening a form: puts every item's edges in order.
void PutEdgesInOrder(Form&);
