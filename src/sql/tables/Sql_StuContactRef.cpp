#include <algorithm>

#include "sql/tables/join_students.h"
#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr auto linkColumns = Numbered<ContactLink>(
    {COLUMN(StuRefNum, Sql::BigInt), COLUMN(FamilyNumber), COLUMN(FamRefNum), COLUMN(IsUsed),
     COLUMN(IsIncludeInReports), COLUMN(IsIncludeInMailings), COLUMN(RecordType), COLUMN(Description)});
const Table<ContactLink> Links{names::StuContactRef, linkColumns, {1, 2}, "KEY(`FamRefNum`)"};

// clang-format off
constexpr auto otherColumns = Numbered<StudentContactRef>({
    COLUMN(StuRefNum, Sql::BigInt), COLUMN(Comments), COLUMN(Birthplace), COLUMN(LastSchoolAttended),
    COLUMN(BirthCountry), COLUMN(Username), COLUMN(Password), COLUMN(EmailAddress), COLUMN(ImmigrantFrom),
    COLUMN(GraduationDate, Sql::Date), COLUMN(EntryDateDistrict, Sql::Date), COLUMN(MigrantDate, Sql::Date),
    COLUMN(ImmigrantDate, Sql::Date), COLUMN(EntryDateSchool, Sql::Date), COLUMN(ImmigrantFirstEnrollDate, Sql::Date),
    COLUMN(BirthState), COLUMN(EthnicityHispanic), COLUMN(EthnicityIndian), COLUMN(EthnicityAsian),
    COLUMN(EthnicityBlack), COLUMN(EthnicityPacificIslander), COLUMN(EthnicityWhite), COLUMN(Migrant), COLUMN(AtRisk),
    COLUMN(CprCourseCompletion), COLUMN(GradYear), COLUMN(IsImmigrant)});
// clang-format on
const Table<StudentContactRef> Other{names::StuContactRefOther, otherColumns, {1}};

bool isSlot(const ContactLink& link) { return link.FamilyNumber >= 1 && link.FamilyNumber <= 10; }

void addLinks(const StudentContactRef& ref, std::vector<ContactLink>& links) {
  for (std::int16_t n = 1; const ContactSlot& slot : ref.Slots) {
    if (slot.FamRefNum) links.push_back({slot, ref.StuRefNum, n});
    ++n;
  }
}

void place(const ContactLink& link, StudentContactRef& ref) {
  ref.StuRefNum = link.StuRefNum;
  if (isSlot(link) && link.IsUsed) ref.Slots[static_cast<std::size_t>(link.FamilyNumber - 1)] = link;
}
}  // namespace

Rc SqlFetchStudent_StuContactRef(SqlErrorList& e, StudentContactRef& ref, std::uint32_t stuRefNum, bool& found,
                                 bool lock) {
  StudentContactRef read;
  found = false;
  Rc rc = Other.one(e, {.where = OfStudent(stuRefNum), .lock = lock}, read);
  if (!SqlSucceededOrNoData(rc)) return rc;
  found = SqlSucceeded(rc);
  rc = Links.each(e, {.where = OfStudent(stuRefNum), .lock = lock}, [&](const ContactLink& link) {
    place(link, read);
    found = true;
  });
  if (SqlSucceeded(rc)) ref = read;
  return rc;
}

StudentContactRef JoinContactRefs(const StudentContactRef& latest, const StudentContactRef& stored,
                                  const StudentContactRef& now, Overlap& both) {
  StudentContactRef joined = JoinColumns(Other, latest, stored, now, both);
  joined.Slots = JoinValue(latest.Slots, stored.Slots, now.Slots, both);
  return joined;
}

Rc SqlSave_StudentContactRef(SqlErrorList& e, const StudentContactRef& ref) {
  if (const Rc rc = RefuseNobody(e, ref.StuRefNum); !SqlSucceeded(rc)) return rc;
  std::vector<ContactLink> links;
  addLinks(ref, links);
  AllOrNothing writing;
  Rc rc = Links.replace(e, OfStudent(ref.StuRefNum) && Cond{"FamilyNumber BETWEEN 1 AND 10", {}}, links);
  if (SqlSucceeded(rc)) rc = Other.save(e, ref);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlInsert_StudentContactRef(SqlErrorList& e, std::span<const StudentContactRef> refs) {
  std::vector<ContactLink> links;
  for (const StudentContactRef& ref : refs) {
    if (const Rc rc = RefuseNobody(e, ref.StuRefNum); !SqlSucceeded(rc)) return rc;
    addLinks(ref, links);
  }
  AllOrNothing writing;
  Rc rc = Links.insert(e, links);
  if (SqlSucceeded(rc)) rc = Other.insert(e, refs);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlLoadAll_StuContactRef(SqlErrorList& e, std::vector<StudentContactRef>& refs) {
  std::vector<StudentContactRef> read;
  read.reserve(refs.capacity());  // the caller may know how many to expect
  Rc rc = Other.all(e, {.order = "StuRefNum"}, read);
  if (!SqlSucceeded(rc)) return rc;
  const auto known = read.size();
  std::size_t n = 0;  // both tables come in the same order
  rc = Links.each(e, {.order = "StuRefNum"}, [&](const ContactLink& link) {
    while (n < known && read[n].StuRefNum < link.StuRefNum) ++n;
    if (n < known && read[n].StuRefNum == link.StuRefNum) return place(link, read[n]);
    if (read.size() == known || read.back().StuRefNum != link.StuRefNum) read.emplace_back();
    place(link, read.back());
  });
  if (!SqlSucceeded(rc)) return rc;
  std::ranges::inplace_merge(read, read.begin() + static_cast<std::ptrdiff_t>(known), {},
                             &StudentContactRef::StuRefNum);
  refs = std::move(read);
  return rc;
}

Rc SqlFetchByFamRefNum_StuContactRef(SqlErrorList& e, std::vector<ContactLink>& links, std::uint32_t famRefNum) {
  return Links.all(e, {.where = {"FamRefNum=?", {Arg(famRefNum)}}, .order = "StuRefNum,FamilyNumber"}, links);
}
