#include "attendance/typed_codes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>

#include "platform/text.h"

namespace {
using attendance::TypedCodes;

// Types a stream of keys as into Enter Attendance, where the lists All Day, AM and PM follow each other by Tab.
class Typist {
 public:
  explicit Typist(const std::string& students) {
    for (const std::string& number : Str_Split(students, ' ')) students_.insert(number);
  }

  // "12:1 2:-3, 125?": student 12 got the code 1, 2 one for the afternoon, and 125 was refused.
  std::string type(const std::string& keys) {
    for (const std::string& token : Str_Split(keys, ' '))
      if (token == "Return" || token == "Tab")
        goOn(token == "Tab");
      else
        for (const char key : token) press(key);
    end();
    std::string result;
    for (const auto& [student, code] : codes_) Str_AppendTo(result, " ", student + ":" + code);
    for (const std::string& refused : refused_) result += ", " + refused;
    return result;
  }
  std::set<std::string> marked() const {
    std::set<std::string> students;
    for (const auto& [student, code] : codes_) students.insert(student);
    return students;
  }

 private:
  enum List { None = -1, WholeDay, Morning, Afternoon };

  void press(char key) {
    if (list_ == None) {
      typed_ += key;
      return;
    }
    end();
    typing_.Type(key, key <= '4', list_ == Morning);
    if (student_.empty()) refused_.push_back(key + std::string("?"));
    coded_ = list_;
    list_ = None;
  }

  void goOn(bool byTab) {
    end();
    if (byTab && list_ != None && list_ != Afternoon) {
      list_ = static_cast<List>(list_ + 1);
      return;
    }
    const TypedCodes::Place place = byTab ? typing_.Tab() : typing_.Return();
    if (place == TypedCodes::Afternoon) list_ = Afternoon;
    if (place == TypedCodes::Codes && list_ == None) list_ = WholeDay;
    if (place == TypedCodes::Number) list_ = None;
  }

  void end() {
    using Meaning = TypedCodes::Meaning;
    const Meaning typed = typing_.End(std::exchange(typed_, ""));
    if (typed.kind == Meaning::Code && !student_.empty()) {
      std::string& code = codes_[student_];
      if (coded_ == WholeDay) code = typed.key;
      if (coded_ == Morning) code = typed.key + "-";
      if (coded_ == Afternoon) code = (code.empty() ? "-" : code) + typed.key;
    }
    if (typed.kind == Meaning::NoCode) refused_.push_back(typed.key + "?");
    if (typed.kind == Meaning::LeftOut && !student_.empty()) refused_.push_back(student_ + " without");
    if (typed.number.empty()) return;
    const bool isOne = typed.kind != Meaning::Doubtful && students_.contains(typed.number);
    if (!isOne) refused_.push_back(typed.number + "?");
    student_ = isOne ? typed.number : "";
    typing_.Name();
  }

  std::set<std::string> students_;
  TypedCodes typing_{[this](const std::string& typed) { return students_.contains(typed); }};
  std::string student_, typed_;
  List list_ = None, coded_ = None;
  std::map<std::string, std::string> codes_;
  std::vector<std::string> refused_;
};

TEST(TypedCodes, AreReadAsTheyWereMeantOrRefused) {
  const std::string school = "101 102 103", mixed = "1 12 2 21 25 101 125";
  struct {
    std::string students, keys, result;
  } const cases[] = {
      {school, "101 Return 1 102 Return 2", "101:1 102:2"},
      {school, "101 Return 1 Return 102 Return 2 Return", "101:1 102:2"},
      {school, "101 Tab 1 Tab 102 Tab 2 Tab", "101:1 102:2"},
      {school, "Return 101 Return Return 1 Return Return 102 Return 2", "101:1 102:2"},  // resting fingers
      {school, "101 Tab Tab 1 Tab 3 Tab 102 Tab 2", "101:1-3 102:2"},
      {school, "101 Tab Tab 1 Tab 102 Tab 2", "101:1- 102:2"},
      {school, "101 Tab Tab 1 102 Tab Tab Tab 2 103 Return 3", "101:1- 102:-2 103:3"},
      {school, "101 Return 102 Return 2", "102:2, 101 without"},  // forgotten codes
      {school, "101 Tab Tab 102 Tab 2", "102:2, 101 without"},
      {school, "101 Return 109 Return 1 102 Return 2", "102:2, 101 without, 109?, 1?"},  // and a wrong number
      {school, "101 Return 1 109 Return 3 102 Return 2", "101:1 102:2, 109?, 3?"},
      {school, "101 Return 7 Return 102 Return 2", "102:2, 7?, 101 without"},
      {school, "101 Return 7 102 Return 2", "102:2, 7?"},
      {school, "101 Return 00 Return 102 Return 2", "101:0 102:2"},
      {school, "101 Return 12 Return 102 Return 2", "101:1 102:2, 2?, 1?"},  // a code of two digits
      {school, "101 Return 11 Return 102 Return 22 103 Return 3", "101:1 102:2 103:3"},
      {mixed, "101 Return 125 Return 2 Return 12 Return 1", "12:1, 125?, 2?"},  // 1 and 25, or 125
      {mixed, "101 Return 1 Return 25 Return 2", "101:1 25:2"},
      {mixed, "101 Return 3 25 Return 2", "101:3 25:2"},
  };
  for (const auto& c : cases) EXPECT_EQ(Typist(c.students).type(c.keys), c.result) << c.keys;
}

// Whatever was forgotten, mistyped or typed twice: nobody gets a code whose number was not typed.
TEST(TypedCodes, GoToNobodyElse) {
  const std::vector<std::string> students{"12", "21", "25", "101", "125", "212"}, codes{"1", "2", "3", "4"};
  const std::vector<std::string> entries{"# Return $ ",         "# Return $ Return ", "# Tab $ Tab ",
                                         "# Tab Tab $ Tab $ ",  "# Tab Tab $ Tab ",   "# Return ",
                                         "# Tab Tab ",          "# Return Return $ ", "# Return $ $ ",
                                         "# Return $ Tab Tab ", "9# Return $ ",       "# Return 7 Return $ "};
  std::mt19937 random(1);
  const auto oneOf = [&](const std::vector<std::string>& choices) { return choices[random() % choices.size()]; };
  for (int n = 0; n < 5000; ++n) {
    std::string keys;
    std::set<std::string> meant;
    for (int entry = 0; entry < 4; ++entry) {
      const std::string student = oneOf(students), code = oneOf(codes);
      for (const char key : oneOf(entries)) keys += key == '#' ? student : key == '$' ? code : std::string(1, key);
      meant.insert(student);
    }
    Typist typist("1 2 12 21 25 101 125 212");
    typist.type(keys);
    ASSERT_TRUE(std::ranges::includes(meant, typist.marked())) << keys;
  }
}
}  // namespace
