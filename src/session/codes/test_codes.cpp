#include "session/codes/test_codes.h"

#include <iterator>
#include <sstream>
#include <unordered_map>

#include "session/preferences.h"

constexpr CodeRow courseTestCodes[] = {
    {0, "00000000", "Not Applicable", "", "", 111},
    {1, "70000100", "CAERT - Plant Science Assessment", "", "", 14},
    {2, "70100100", "MDH - Nursing Assistant Registry", "", "", 52},
    {3, "70200100", "NCHSE - National Health Science Assessment", "", "", 59},
    {4, "70300100", "NOCTI - Accounting - Basic", "", "", 60},
    {5, "70300200", "NOCTI - Computer Repair Technology Assessment", "", "", 60},
    {6, "70300300", "NOCTI - Computer Technology Assessment", "", "", 60},
    {7, "70300400", "NOCTI - Criminal Justice Assessment", "", "", 60},
    {31, "70301600", "NOCTI - Early Childhood Care & Education-Basic", "", "", 60},
    {8, "70300500", "NOCTI - Floriculture Assessment", "", "", 60},
    {9, "70300600", "NOCTI - Nursing Assistant", "", "", 60},
    {10, "70300700", "NOCTI - Protective Services Assessment", "", "", 60},
    {12, "70300800", "NOCTI - Therapeutic Services", "", "", 60},
    {11, "70400100", "NREMT - First Responder", "", "", 61},
};
constexpr CodeTable CourseTestCode = CodesOf(0, {.rows = courseTestCodes});

constexpr CodeRow formats[] = {
    {1, "", "ACT", "", "File must be fixed-length (ASC) text file."},
    {2, "", "DIBELS Next", "",
     "Generate file using DIBELS Data Farming utility as follows: one grade level and one term (Beginning, Middle, or "
     "End) only per file; include only the fields Student Name, Student ID, Class Names, Teacher Names; delimiter must "
     "be Comma separated."},
    {3, "", "EXPLORE", "", "File must be fixed-length (ASC) text file.  Typically is .txt file, not .dat or .dht"},
    {4, "", "Iowa Assessments - IA", "",
     "Must be test results file for an Iowa school (Iowa-specific version of test results file).  If you have results "
     "for a school in another state, please contact QEL."},
    {5, "", "ITED", "", "Prior to 2011-2012."},
    {6, "", "ITBS", "", "Prior to 2011-2012."},
    {7, "", "Minnesota Test Results from DSR File", "",
     "File must be DSR (tab-delimited) text file.  Should work with older DSR (tab-delimited) files, but not "
     "comma-delimited or fixed length (several years old)."},
    {8, "", "NWEA", "",
     "Can be either Data Text File or Comprehensive Data File.  For student matching, use Student ID for Comprehensive "
     "Data Files or use Last Name and First Name for Data Text Files."},
    {9, "", "PLAN", "", "File must be fixed-length (ASC) text file.  Typically is .txt file, not .dat or .dht"},
    {10, "", "SAT", "",
     "Updated for file formatting change for 2011-2012.  Use files with either .txt or .scr extensions."},
    {11, "", "SAT Subject Tests", "",
     "Updated for file formatting change for 2011-2012.  Use files with either .txt or .scr extensions.  Revised test "
     "as of 2005-2006"},
};
constexpr CodeTable TestImportFormat = CodesOf(0, {.rows = formats});

namespace {
constexpr int BstGrad = 11, Mca = 49;

// Families whose tests are not listed in the table's order.
struct ListOrder {
  int family;
  const char* codes;
};
// clang-format off
constexpr ListOrder listOrders[] = {
    {19, "11400010 11400110 11400210 11400310 11400311 11400312 11400410 11400411 11400412 11400413 11400414 11400415 11400510 11400610 11400910 11401010 11402010 11402110 11402210 11402310 11402311 11402312 11402410 11402411 11402412 11402413 11402414 11402415 11402510 11402610 11402910 11403010"},
    {34, "03200003 03200004 03200020 03200002 03200001 03200005 03200006 03200007 03200008 03200009 03200013 03200014 03200015 03200018 03200021 03200019 03200016 03200010 03200011 03200012 03200100 03200102 03200017 03200101"},
    {35, "03200203 03200204 03200220 03200202 03200201 03200205 03200206 03200207 03200208 03200209 03200213 03200214 03200215 03200218 03200221 03200219 03200216 03200210 03200211 03200212 03200250 03200252"},
    {36, "03200303 03200304 03200320 03200302 03200301 03200305 03200306 03200307 03200308 03200309 03200313 03200314 03200315 03200318 03200321 03200319 03200316 03200310 03200311 03200312 03200350 03200352"},
    {37, "03200403 03200404 03200420 03200402 03200401 03200405 03200406 03200407 03200408 03200409 03200413 03200414 03200415 03200418 03200421 03200419 03200416 03200410 03200411 03200412 03200450 03200452"},
    {38, "03200503 03200504 03200520 03200502 03200501 03200505 03200506 03200507 03200508 03200509 03200513 03200514 03200515 03200518 03200521 03200519 03200516 03200510 03200511 03200512 03200550 03200552"},
    {39, "03200603 03200604 03200620 03200602 03200601 03200605 03200606 03200607 03200608 03200609 03200613 03200614 03200615 03200618 03200621 03200619 03200616 03200610 03200611 03200612 03200650 03200652"},
    {40, "03200703 03200704 03200720 03200702 03200701 03200705 03200706 03200707 03200708 03200709 03200713 03200714 03200715 03200718 03200721 03200719 03200716 03200710 03200711 03200712 03200750 03200752"},
    {41, "04600001 04600002 04600003 04600020 04600004 04600006 04600021 04600008 04600010 04600011 04600012 04600013 04600005 04600007 04600009"},
    {42, "04600201 04600202 04600203 04600220 04600204 04600206 04600221 04600208 04600210 04600211 04600212 04600213"},
    {43, "04600301 04600302 04600303 04600320 04600304 04600306 04600321 04600308 04600310 04600311 04600312 04600313"},
    {44, "04600401 04600402 04600403 04600420 04600404 04600406 04600421 04600408 04600410 04600411 04600412 04600413"},
    {45, "04600501 04600502 04600503 04600520 04600504 04600506 04600521 04600508 04600510 04600511 04600512 04600513"},
    {46, "04600601 04600602 04600603 04600620 04600604 04600606 04600621 04600608 04600610 04600611 04600612 04600613"},
    {47, "04600701 04600702 04600703 04600720 04600704 04600706 04600721 04600708 04600710 04600711 04600712 04600713"},
    {60, "70300100 70300200 70300300 70300400 70301600 70300500 70300600 70300700 70300800"},
    {75, "66660010 66660020 66660030 66660040 66660050 66660060 66660062 66660070 66660080 66660090 66660001 66660002"},
    {76, "22000002 22000004 22000005 22000003 22000006 22000001 22000007 22000008 22000009"},
    {80, "80400001 80400005 80400002 80400006 80400004 80400003 80400011 80400015 80400012 80400016 80400014 80400013"},
    {81, "80300001 80300007 80300002 80300003 80300004 80300009"},
    {84, "80300601 80300603 80300605 80300005 80300006 80300008"},
    {85, "80500001 80500002 80500003 80500027 80500028 80500004 80500005 80500006 80500007 80500029 80500030 80500008 80500009 80500010 80500011 80500012 80500013 80500014 80500015 80500016 80500017 80500018 80500019 80500020 80500031 80500021 80500022 80500023 80500024 80500025 80500026"},
};
// clang-format on
}  // namespace

const std::vector<const TestCodeEntry*>& TestCodeListOrder() {
  static const auto order = [] {
    std::vector<const TestCodeEntry*> tests;
    for (int family = 0; family < static_cast<int>(TestFamilies.size()); ++family) {
      const auto own = std::ranges::find(listOrders, family, &ListOrder::family);
      if (own == std::end(listOrders)) {
        for (const TestCodeEntry* test : TestCodesOfFamily(family, false)) tests.push_back(test);
      } else {
        std::istringstream codes(own->codes);
        for (std::string code; codes >> code;) tests.push_back(FindTestCode(code));
      }
    }
    return tests;
  }();
  return order;
}

const TestCodeEntry* FindTestCode(std::string_view code) {
  static const auto byCode = [] {
    std::unordered_map<std::string_view, const TestCodeEntry*> tests;
    for (const TestCodeEntry& test : TestCodes) tests.emplace(test.code, &test);
    return tests;
  }();
  const auto test = byCode.find(code);
  return test == byCode.end() ? nullptr : test->second;
}

int GetFamilyOfTestCode(std::string_view code) {
  const TestCodeEntry* test = FindTestCode(code);
  return test ? test->family : 2;
}

bool GetTestNameOfCode(std::string_view code, std::string& name) {
  const TestCodeEntry* test = FindTestCode(code);
  if (test) name = test->name;
  return test != nullptr;
}

int GetScoreNumberOfTestCode(std::string_view code) {
  static constexpr std::string_view mainResults[] = {"99880001", "99880002", "99880003", "99990001",
                                                     "99990002", "99990003", "99990004"};
  return std::ranges::find(mainResults, code) == std::end(mainResults) ? 1 : 0;
}

bool IsTestCodeInUse(std::string_view code) {
  return !code.empty() && std::ranges::any_of(Preferences.TestCodeSelections,
                                              [=](auto& slot) { return slot.OnScreen && slot.Code == code; });
}

std::vector<int> ListedTestFamilies(bool usedOnly) {
  std::vector<bool> listed(TestFamilies.size(), !usedOnly);
  for (const TestCodeSelection& slot : Preferences.TestCodeSelections)
    if (slot.OnScreen && !slot.Code.empty()) listed[static_cast<std::size_t>(GetFamilyOfTestCode(slot.Code))] = true;
  if (StateSelector != Minnesota) listed[BstGrad] = listed[Mca] = false;
  std::vector<int> families;
  for (std::size_t family = 0; family < listed.size(); ++family)
    if (listed[family]) families.push_back(static_cast<int>(family));
  return families;
}

std::vector<const TestCodeEntry*> TestCodesOfFamily(int family, bool usedOnly) {
  std::vector<const TestCodeEntry*> tests;
  for (const TestCodeEntry& test : std::ranges::equal_range(TestCodes, family, {}, &TestCodeEntry::family))
    if (!usedOnly || IsTestCodeInUse(test.code)) tests.push_back(&test);
  return tests;
}
