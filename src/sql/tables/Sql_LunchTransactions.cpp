// Rows of students, of the cash accounts and of families are in three tables that differ in a few columns.
#include <algorithm>
#include <set>

#include "sql/queries.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/chosen_lunch_rows.h"
#include "sql/tables/lunch_sales.h"
#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
struct Row : LunchRow {
  Seconds1904 UpdateDate = 0;  // the server's time at the last save: the point-of-sale program looks for it
  FixedText<7> AccountType;
};
constexpr auto sequence = COLUMN_AS("AutoSequenceID", sequence, Sql::Integer, "NOT NULL AUTO_INCREMENT");
constexpr auto student = COLUMN_AS("StuRefNum", stuRef, Sql::BigInt);
constexpr auto family = COLUMN_AS("FamRefNum", famRef, Sql::BigInt);
constexpr auto date = COLUMN_AS("TransactionDate", date, Sql::DateTime);
constexpr auto amount = COLUMN_AS("Amount", amount, Sql::BigInt);
constexpr auto isUsed = COLUMN_AS("IsUsed", used);
constexpr auto type = COLUMN_AS("TransactionType", type);
constexpr auto status = COLUMN_AS("LunchStatus", status);
constexpr auto deleted = COLUMN_AS("IsBeenDeleted", deleted);
constexpr auto location = COLUMN_AS("POSLocation", location);
constexpr auto processed = COLUMN_AS("IsPOSBeenProcessed", posProcessed);
constexpr auto priceGroup = COLUMN_AS("PriceGroup", priceGroup);
constexpr auto recordId = COLUMN_AS("RecordID", recordId);
constexpr auto check = col<&Row::check, Row>(1, "CheckNumber", Sql::VarChar, 10);
constexpr auto updated = COLUMN(UpdateDate, Sql::DateTime);

constexpr auto studentColumns = Numbered<Row>({sequence, student, date, amount, type, status, deleted, location,
                                               processed, priceGroup, recordId, check, updated});
constexpr auto cashColumns = Numbered<Row>({sequence, COLUMN(AccountType), date, amount, isUsed, type, status, deleted,
                                            location, processed, priceGroup, recordId, check, updated});
constexpr auto familyColumns = Numbered<Row>(
    {sequence, family, date, student, amount, isUsed, type, status, deleted, location, processed, check, updated});
const Table<Row> Students{names::StudentLunchTransactions, studentColumns, {1, 2, 3, 11}, "KEY(`StuRefNum`)"},
    Cash{names::CashAccounts, cashColumns, {1}},
    Families{names::ContactLunchTransactions, familyColumns, {1, 2, 3}, "KEY(`FamRefNum`)"};

// NULL counts as not deleted: a program that sells may leave the column out, and some districts' tables then have NULL.
const std::string notDeleted = "IFNULL(IsBeenDeleted,0)=0";

Cond ofFamily(std::uint32_t famRefNum) { return {"FamRefNum=?", {Arg(famRefNum)}}; }
Cond chosen(LunchRows which) {
  if (which == LunchRows::All) return {};
  return {notDeleted + " AND TransactionType IN (2,4,5,6,7,10,11,12)", {}};
}
const char* accountType(CashAccount account) { return account == CashAccount::Adult ? "Adult" : "Student"; }

std::vector<std::int16_t> columnsBut(const Table<Row>& table, std::string_view leftOut) {
  std::vector<std::int16_t> ids;
  for (const ColumnInfo& column : table.columns())
    if (column.name != leftOut) ids.push_back(column.id);
  return ids;
}

Rc read(const Table<Row>& table, SqlErrorList& e, std::vector<LunchRow>& rows, const Cond& which) {
  rows.clear();
  return table.each(e, {.where = which, .only = columnsBut(table, updated.name)},
                    [&](const Row& row) { rows.push_back(row); });
}

Rc eachChosen(const Table<Row>& table, SqlErrorList& e, const LunchRowChoice& choice, const char* ownColumn,
              const LunchRowReader& row) {
  Pick pick{
      .where = {notDeleted + " AND TransactionDate BETWEEN ? AND ? AND TransactionType BETWEEN ? AND ?",
                {Arg_DateTime(choice.from), Arg_DateTime(choice.to), Arg(choice.types.low), Arg(choice.types.high)}}};
  for (const char* name : {student.name, date.name, amount.name, type.name, status.name, ownColumn})
    pick.only.push_back(table.id(name));
  return table.each(e, pick, row);
}

Rc save(const Table<Row>& table, SqlErrorList& e, std::span<const LunchRow> rows, const char* accountType = "") {
  AllOrNothing writing(table.connection());
  Seconds1904 now = 0;
  Rc rc = table.connection().rows(e, "SELECT NOW()", {}, [&](auto row) { now = row[0].t; });
  const auto officeColumns = columnsBut(table, processed.name);  // the point of sale may have set that since the read
  std::vector<Row> added;
  for (const LunchRow& row : rows) {
    if (!SqlSucceeded(rc)) return rc;
    const Cond stored{"AutoSequenceID=?", {Arg(row.sequence)}};
    if (row.sequence == 0) {
      if (row.used) added.push_back({row, now, accountType});
    } else if (!row.used)
      rc = table.remove(e, stored);
    else if (row.changed)
      rc = table.update(e, Row{row, now, accountType}, stored, officeColumns);
  }
  if (SqlSucceeded(rc)) rc = table.insert(e, added);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

// The family's side of a transfer is the row with the same student and time and the opposite amount.
Rc findPartners(SqlErrorList& e, std::vector<LunchRow>& rows, std::uint32_t stuRefNum) {
  if (std::ranges::none_of(rows, [](const LunchRow& r) { return r.type == 1; })) return 0;
  return Families.connection().rows(e,
                                    "SELECT t.TransactionDate,t.Amount,t.FamRefNum,c.LastName,c.FirstName FROM `" +
                                        Families.name() + "` t LEFT JOIN `" + names::Contacts.text() +
                                        "` c ON c.FamRefNum=t.FamRefNum WHERE t.StuRefNum=? AND t.TransactionType=1",
                                    std::array{Arg(stuRefNum)}, [&](std::span<const Value> side) {
                                      const auto row = std::ranges::find_if(rows, [&](const LunchRow& r) {
                                        return r.type == 1 && r.famRef == 0 && r.date == side[0].t &&
                                               r.amount == -side[1].i;
                                      });
                                      if (row == rows.end()) return;
                                      row->famRef = static_cast<std::uint32_t>(side[2].i);
                                      if (!side[3].null) row->partner = side[3].s + ", " + side[4].s;
                                    });
}

// Families that have rows, or whose contact is somebody's lunch contact. `condition` applies to both.
std::string balances(const std::string& sum, const std::string& condition = "") {
  return "SELECT FamRefNum," + sum + " AS Balance FROM (SELECT FamRefNum,0 AS Amount FROM `" +
         names::StuContactRef.text() + "` WHERE IsUsed=1 AND RecordType=7 AND FamRefNum<>0" + condition +
         " UNION ALL SELECT FamRefNum,IF(" + notDeleted + ",Amount,0) FROM `" + Families.name() + "` WHERE 1=1" +
         condition + ") r GROUP BY FamRefNum";
}
FamilyLunchAccount account(std::span<const Value> row) {
  return {static_cast<std::uint32_t>(row[0].i), static_cast<std::int32_t>(row[1].i)};
}

// A price list as SQL expressions, made only of integers. Joined as a table it makes an UPDATE three times as slow.
struct Repricing {
  explicit Repricing(std::span<const LunchPrice> prices) {
    std::string types, cases;
    for (const LunchPrice& price : prices) {
      Str_AppendTo(types, ",", std::to_string(price.type));
      cases += Fmt(" WHEN %d THEN %d", price.type * 256 + price.priceGroup, price.cents);
    }
    newAmount = "IF(" + givenBack + ",1,-1)*(CASE TransactionType*256+PriceGroup" + cases + " END)";
    outdated = "TransactionType IN (" + types + ") AND Amount<>" + newAmount;
  }
  std::string givenBack = Fmt("(Amount>0 OR CheckNumber='%s')", GivenBack.data()), newAmount, outdated;
};
}  // namespace

Rc SqlFetchByStuRefNum_StudentLunchTrans(SqlErrorList& e, std::vector<LunchRow>& rows, std::uint32_t stuRefNum) {
  const Rc rc = read(Students, e, rows, OfStudent(stuRefNum));
  return SqlSucceeded(rc) ? findPartners(e, rows, stuRefNum) : rc;
}
Rc SqlFetchAll_StudentLunchTrans(SqlErrorList& e, std::vector<LunchRow>& rows, LunchRows which) {
  return read(Students, e, rows, chosen(which));
}
Rc SqlFetchByDate_StudentLunchTrans(SqlErrorList& e, Seconds1904 first, Seconds1904 last,
                                    const std::function<void(const LunchRow&)>& take) {
  const Cond dated = last ? Cond{"TransactionDate BETWEEN ? AND ?", {Arg_DateTime(first), Arg_DateTime(last)}} : Cond{};
  return Students.each(e, {.where = dated, .only = columnsBut(Students, updated.name)}, take);
}
Rc SqlSumPurchases_StudentLunchTrans(SqlErrorList& e, std::unordered_map<std::uint32_t, LunchPurchases>& students) {
  students.clear();
  const std::string text = "SELECT StuRefNum,COUNT(*),SUM(Amount),MIN(TransactionDate) FROM " +
                           SqlName(Students.name()) + " WHERE " + notDeleted +
                           " AND TransactionType NOT BETWEEN 0 AND 12 AND TransactionType<>20 "
                           "GROUP BY StuRefNum";
  return Students.connection().rows(e, text, {}, [&](std::span<const Value> row) {
    students[static_cast<std::uint32_t>(row[0].i)] = {row[1].i, -row[2].i, row[3].t};
  });
}
Rc SqlFetchByAccountType_CashAccounts(SqlErrorList& e, std::vector<LunchRow>& rows, CashAccount account,
                                      LunchRows which) {
  return read(Cash, e, rows, Cond{"AccountType=?", {Arg(accountType(account))}} && chosen(which));
}
Rc SqlFetchByFamRefNum_ContactLunchTrans(SqlErrorList& e, std::vector<LunchRow>& rows, std::uint32_t famRefNum) {
  return read(Families, e, rows, ofFamily(famRefNum));
}
Rc SqlFetchAll_ContactLunchTrans(SqlErrorList& e, std::vector<LunchRow>& rows) { return read(Families, e, rows, {}); }

Rc SqlEachChosen_StudentLunchTrans(SqlErrorList& e, const LunchRowChoice& choice, const LunchRowReader& row) {
  return eachChosen(Students, e, choice, priceGroup.name, row);
}
Rc SqlEachChosen_ContactLunchTrans(SqlErrorList& e, const LunchRowChoice& choice, const LunchRowReader& row) {
  return eachChosen(Families, e, choice, family.name, row);
}

Rc SqlSaveRows_StudentLunchTrans(SqlErrorList& e, std::span<const LunchRow> rows) { return save(Students, e, rows); }
Rc SqlSaveRows_CashAccounts(SqlErrorList& e, std::span<const LunchRow> rows, CashAccount account) {
  return save(Cash, e, rows, accountType(account));
}
Rc SqlSaveRows_ContactLunchTrans(SqlErrorList& e, std::span<const LunchRow> rows) { return save(Families, e, rows); }

Rc SqlCountStudentTrans_StudentLunchTrans(SqlErrorList& e, std::int32_t& count, std::uint32_t stuRefNum) {
  return Students.count(e, OfStudent(stuRefNum) && Cond{notDeleted, {}}, count);
}
Rc SqlCountFamilyLunchTransactionsOfType(SqlErrorList& e, std::int32_t& count, std::uint32_t famRefNum,
                                         std::int16_t type) {
  return Families.count(e, ofFamily(famRefNum) && Cond{"TransactionType=?", {Arg(type)}}, count);
}

Rc SqlLockFamily_ContactLunchTrans(SqlErrorList& e, std::int64_t& rows, std::uint32_t famRefNum) {
  return SqlGetOneLong(e, "SELECT COUNT(*) FROM " + SqlName(Families.name()) + " WHERE FamRefNum=? FOR UPDATE", rows,
                       std::array{Arg(famRefNum)}, Families.connection());
}

Rc SqlDeleteFamily_ContactLunchTrans(SqlErrorList& e, std::int64_t rowsLocked, std::uint32_t famRefNum) {
  AllOrNothing deleting(Families.connection());
  std::int64_t deleted = 0;
  if (const Rc rc = Families.remove(e, ofFamily(famRefNum), &deleted); !SqlSucceeded(rc)) return rc;
  if (deleted == rowsLocked) return deleting.commit(e);
  AddProgramErrorToErrorList(e, "The family's lunch account has just been used. Nothing has been deleted.");
  return -1;
}

Rc SqlKeepOutdated_StudentLunchTrans(SqlErrorList& e, std::vector<std::uint32_t>& students,
                                     std::span<const LunchPrice> prices, Seconds1904 since) {
  if (students.empty() || prices.empty()) return 0;
  std::string list;
  for (const std::uint32_t stuRefNum : std::exchange(students, {})) Str_AppendTo(list, ",", std::to_string(stuRefNum));
  return Students.connection().rows(
      e,
      "SELECT DISTINCT StuRefNum FROM " + SqlName(Students.name()) + " WHERE TransactionDate>=? AND StuRefNum IN (" +
          list + ") AND " + notDeleted + " AND " + Repricing(prices).outdated,
      std::array{Arg_DateTime(since)}, [&](auto row) { students.push_back(static_cast<std::uint32_t>(row[0].i)); });
}

Rc SqlUpdatePricesByCriteria_StudentLunchTrans(SqlErrorList& e, std::span<const LunchPrice> prices, Seconds1904 since,
                                               std::span<const std::uint32_t> studentsLeftOut) {
  if (prices.empty()) return 0;
  std::string leftOut;
  for (const std::uint32_t stuRefNum : studentsLeftOut) Str_AppendTo(leftOut, ",", std::to_string(stuRefNum));
  std::string sales = " WHERE TransactionDate>=? AND ";
  if (!leftOut.empty()) sales += "StuRefNum NOT IN (" + leftOut + ") AND ";
  AllOrNothing writing(Students.connection());
  std::map<std::uint32_t, std::int64_t> differences;
  std::set<std::pair<std::int64_t, std::int64_t>> itemsFound;  // type and group
  std::int64_t locked = 0, last = 0, changed = 0;
  const Repricing all(prices);
  Rc rc = Students.connection().rows(e,
                                     "SELECT StuRefNum,TransactionType,PriceGroup,SUM(IF(" + notDeleted + "," +
                                         all.newAmount + "-Amount,0)),COUNT(*),MAX(AutoSequenceID) FROM " +
                                         SqlName(Students.name()) + sales + all.outdated + " GROUP BY 1,2,3 FOR UPDATE",
                                     std::array{Arg_DateTime(since)}, [&](std::span<const Value> row) {
                                       if (row[0].i) differences[static_cast<std::uint32_t>(row[0].i)] += row[3].i;
                                       itemsFound.emplace(row[1].i, row[2].i);
                                       locked += row[4].i;
                                       last = std::max(last, row[5].i);
                                     });
  if (!SqlSucceeded(rc)) return rc;
  if (locked == 0) return writing.commit(e);

  // What is sold in the meantime is not among the differences, so it keeps its amount.
  std::vector<LunchPrice> newPrices(prices.begin(), prices.end());
  std::erase_if(newPrices, [&](const LunchPrice& price) {
    return !itemsFound.contains({price.type, price.priceGroup});
  });
  const Repricing found(newPrices);
  rc = Students.connection().run(e,
                                 "UPDATE " + SqlName(Students.name()) + " SET CheckNumber=IF(" + found.givenBack +
                                     ",'" + std::string(GivenBack) + "',CheckNumber),Amount=" + found.newAmount +
                                     sales + "AutoSequenceID<=? AND " + found.outdated,
                                 std::array{Arg_DateTime(since), Arg(last)}, &changed);
  if (SqlSucceeded(rc) && changed != locked) {
    AddProgramErrorToErrorList(e, "Purchases were changed in the meantime. Please try again.");
    return -1;
  }
  if (SqlSucceeded(rc)) rc = SqlAddToBalances_StudentLunch(e, differences);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlFetchAll_ContactLunch(SqlErrorList& e, std::vector<FamilyLunchAccount>& families) {
  families.clear();
  return Families.connection().rows(e, balances("SUM(Amount)"), {},
                                    [&](auto row) { families.push_back(account(row)); });
}

Rc SqlFetchOne_ContactLunch(SqlErrorList& e, FamilyLunchAccount& family, std::uint32_t famRefNum) {
  FamilyLunchAccount found;
  const Rc rc =
      Families.connection().rows(e, balances("SUM(Amount)", " AND FamRefNum=?"),
                                 std::array{Arg(famRefNum), Arg(famRefNum)}, [&](auto row) { found = account(row); });
  if (SqlSucceeded(rc)) family = found;
  return rc;
}

Rc SqlCreateTable_FamilyLunchBalance_View(SqlErrorList& e) {
  return Families.connection().run(e, "CREATE SQL SECURITY INVOKER VIEW IF NOT EXISTS `" +
                                          names::FamilyLunchBalance_View.text() + "` AS " +
                                          balances("SUM(Amount)/100"));
}
