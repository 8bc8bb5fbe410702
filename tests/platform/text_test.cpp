#include "platform/text.h"

#include <gtest/gtest.h>

#include <limits>

#include "platform/phone_text.h"
#include "platform/typed_number.h"

TEST(Text, FormatsTextsOfAnyLength) {
  for (const std::size_t length : {0, 255, 256, 257, 5000}) {
    const std::string text(length, 'x');
    EXPECT_EQ(Fmt("%s", text.c_str()), text);
  }
}

TEST(Text, Utf8AndBack) {
  std::string all;
  for (int c = 0; c < 256; ++c) all += static_cast<char>(c);
  EXPECT_EQ(Text_FromUtf8(Text_ToUtf8(all)), all);
  EXPECT_EQ(Text_ToUtf8("Jos\xE9 \x80 \x93yes\x94"), "José € “yes”");
  EXPECT_EQ(Text_FromUtf8("Jос"), "J??");
  EXPECT_EQ(Text_FromUtf8("a\xC3"), "a?") << "the text ends within a character";
  EXPECT_EQ(Text_FromUtf8("\xE9t\xE9"), "?t?") << "bytes that are no UTF-8 take none of the text after them";
  EXPECT_EQ(Text_FromUtf8("\xC1\x81\xE0\x81\x81"), "???") << "no second way to write an A";
}

TEST(Text, BlanksAndCase) {
  EXPECT_EQ(Str_TrimLeading("  a b "), "a b ");
  EXPECT_EQ(Str_TrimLeading("   "), "   ");
  EXPECT_EQ(Str_TrimTrailing(" a b  "), " a b");
  EXPECT_EQ(Str_TrimTrailing("   "), "");
  EXPECT_EQ(Str_RemoveBlanks(" a b "), "ab");
  EXPECT_EQ(Str_UpperCopy("Jos\xE9"), "JOS\xE9");
  EXPECT_LT(Str_CompareNoCase("abc", "ABD"), 0);
  EXPECT_EQ(Str_CompareNoCase("abc", "ABC"), 0);
  EXPECT_LT(Str_CompareNoCase("ab", "ABC"), 0);
  EXPECT_GT(Str_CompareNoCase("\xE9", "z"), 0);
  EXPECT_EQ(Str_CompareNoCase("MAP: Reading", "map:", 4), 0);
}

TEST(Text, TelephoneNumbersOfTenDigitsHaveOneForm) {
  for (const char* typed : {"2185550142", "(218) 555-0142", "218/555-0142", " 218.555.0142"})
    EXPECT_EQ(Phone_Text(typed), "218-555-0142") << typed;
  for (const char* typed : {"", "555-0142", "555-0142/143", "55 1234 5678", "1 218 555 0142", "218-555-0142 x7",
                            "218-555-0142 Al", "000/000-0000"})
    EXPECT_EQ(Phone_Text(typed), typed);
}

TEST(Text, ATelephoneNumberTypedIntoAnotherIsNone) {
  const struct {
    const char *before, *typed;
    bool isJoined;
  } cases[] = {{"555-0142", "555-0142555-0199", true},
               {"555-0142", "555-0199555-0142", true},
               {"555-0142", "555-555-01990142", true},
               {"5550142", "55501425550199", true},
               {"218-555-0142", "218-555-0142218-555-0199", true},
               {"(218) 555-0142", "(218) 555-0142218-555-0199", true},
               {"555-0142", "555-0142/555-0199", false},
               {"555-0142", "218-555-0142", false},
               {"555-0142", "00491701234567", false},
               {"", "218-555-0142", false}};
  for (const auto& [before, typed, isJoined] : cases) EXPECT_EQ(Phone_IsJoined(before, typed), isJoined) << typed;
}

TEST(Numbers, LeadingDigits) {
  for (const auto& [text, n] :
       std::initializer_list<std::pair<const char*, int>>{{"12ab", 12},
                                                          {"", 0},
                                                          {"  -7", -7},
                                                          {"+3", 3},
                                                          {"ab", 0},
                                                          {"99999999999999999999", std::numeric_limits<int>::max()},
                                                          {"-2147483648", std::numeric_limits<int>::min()},
                                                          {"-99999999999", std::numeric_limits<int>::min()}})
    EXPECT_EQ(Num_FromText(text), n) << text;
}

TEST(Numbers, Decimals) {
  struct {
    const char* text;
    int digits;
    bool round;
    std::optional<std::int64_t> scaled;
  } const cases[] = {
      {"0.58", 2, false, 58},
      {"0.29", 2, false, 29},
      {"$1,250.00", 2, false, 125000},
      {"-$1,234,567.5", 2, false, -123456750},
      {"$-5", 2, false, -500},
      {" .5 ", 1, false, 5},
      {"7.", 0, false, 7},
      {"12.38", 1, false, 123},
      {"12.38", 1, true, 124},
      {"-0.005", 2, true, -1},
      {"2.5", 0, true, 3},
      {"131072.01", 2, false, 13107201},
      {"", 2, false, {}},
      {".", 2, false, {}},
      {"1,25", 2, false, {}},
      {"1250,000", 2, false, {}},
      {"1.2.3", 2, false, {}},
      {"5x", 2, false, {}},
      {"1 2", 2, false, {}},
      {"--5", 2, false, {}},
      {",250", 2, false, {}},
      {"99999999999999999999", 0, false, {}},
  };
  for (const auto& c : cases) EXPECT_EQ(Num_FromDecimal(c.text, c.digits, c.round), c.scaled) << c.text;

  EXPECT_EQ(Num_FromTyped("$1.255", 2), 126);
  EXPECT_EQ(Num_FromTyped("1,250", 2), 125000);
  for (const char* noCents : {"0,12", "0,125", "x"}) EXPECT_EQ(Num_FromTyped(noCents, 2), std::nullopt) << noCents;
  for (const char* noCredits : {"0,500", "22,500"}) EXPECT_EQ(Num_FromTyped(noCredits, 3), std::nullopt) << noCredits;
  EXPECT_EQ(Num_DecimalText(1725, 1), "172.5");
  EXPECT_EQ(Num_DecimalText(-5, 2), "-0.05");
  EXPECT_EQ(Num_DecimalText(0, 2), "0.00");
  EXPECT_EQ(Num_DecimalText(std::numeric_limits<std::int64_t>::min(), 0), "-9223372036854775808");
  EXPECT_EQ(Num_RoundDecimals(0.125, 2), 0.13);
  EXPECT_EQ(Num_RoundDecimals(-2.5, 0), -3);
}

TEST(Text, HtmlShowsWhatWasTyped) {
  std::string page = "<b>";
  Html_Append(page, "O'Brien & <script>\"");
  EXPECT_EQ(page, "<b>O&#39;Brien &amp; &lt;script&gt;&quot;");
}

TEST(Text, FindInNames) {
  const std::vector<std::string> names{"ADAMS, ANN",        "GARCIA, ANA", "GARCIA, ZOE",
                                       "GARCIA LOPEZ, EVA", "SMITH, JO",   "SMYTHE, AL"};
  const auto find = [&](const char* typed) {
    return names[Name_Nearest(
        static_cast<int>(names.size()), [&](int n) { return names[n]; }, typed)];
  };
  EXPECT_EQ(find("smi"), "SMITH, JO");
  EXPECT_EQ(find("garcia, z"), "GARCIA, ZOE");
  EXPECT_EQ(find("Garcia L"), "GARCIA LOPEZ, EVA");
  EXPECT_EQ(find("Z"), "SMYTHE, AL");
  EXPECT_EQ(find("AA"), "ADAMS, ANN");
  EXPECT_EQ(find("H"), "GARCIA LOPEZ, EVA");
  EXPECT_EQ(Name_Nearest(0, {}, "A"), 0);
}
