#include "forms/storage/form_document.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "forms/storage/form_settings_text.h"
#include "session/rights.h"
#include "session/session.h"
#include "students/records/custom_fields.h"
#include "support/ui_script.h"

namespace {
const CustomFieldSet customFields({{.CustomFieldNum = 12, .ColumnName = "Bus Stop"}, {.CustomFieldNum = 4}});

struct StoredForms : testing::Test {
  StoredForms() {
    StateSelector = Minnesota;
    for (auto right : {&PrivilegeSet::Attendance, &PrivilegeSet::PeriodAttendance, &PrivilegeSet::Health,
                       &PrivilegeSet::Sensitive, &PrivilegeSet::StandardsAndBenchmarks})
      SessionPrivileges.*right = 2;
  }
  ~StoredForms() override {
    SessionPrivileges = {};
    StateSelector = 0;
  }
  static Form open(const FormType& type) {
    Form form(type);
    form.name = "Emergency Card";
    form.customFields = &customFields;
    return form;
  }
};

// A document as the tables store it. "@" stands for the position and style of an ordinary item.
std::string document(std::string_view lines) {
  std::string text;
  for (const char c : lines.substr(1)) {
    if (c == '\n')
      text += "\r\n";
    else if (c == '@')
      text +=
          "top=\"10\" left=\"20\" height=\"15\" width=\"96\" fontFamily=\"Arial\" fontStyleBold=\"N\" "
          "fontStyleItalic=\"N\" fontStyleUnderline=\"N\" fontPtSize=\"9\" fontAlignment=\"Default\" frame=\"N\"";
    else
      text += c;
  }
  return text;
}

const std::string studentForm = document(R"xml(
<StudentDesignForm>
    <FormItems>
        <FormItem type="Contact">
            <ContactGroupID>1</ContactGroupID>
            <ContactType>0</ContactType>
            <ContactItems>
                <ContactFormItem type="BOX" @ />
                <ContactFormItem type="City, State Zip (All)" @ />
                <ContactFormItem type="TXT" @>
                    <DisplayText>City, State Zip</DisplayText>
                </ContactFormItem>
                <ContactFormItem type="TXT" @>
                    <DisplayText></DisplayText>
                </ContactFormItem>
                <ContactFormItem type="LINE" @ />
            </ContactItems>
        </FormItem>
        <FormItem type="Contact">
            <ContactGroupID>3</ContactGroupID>
            <ContactType>9</ContactType>
            <ContactItems>
                <ContactFormItem type="" @ />
            </ContactItems>
        </FormItem>
        <FormItem type="&lt;&lt;Per Attend - Absences&gt;&gt;" @>
            <BeginDay>1</BeginDay>
            <EndDay>40</EndDay>
            <LessGreaterChoice>
                <GT>2.0</GT>
            </LessGreaterChoice>
            <ExcusedChoice>Unex</ExcusedChoice>
            <IncludeSummary>Y</IncludeSummary>
            <IncludeDetail>N</IncludeDetail>
            <PeriodsToCheck>All</PeriodsToCheck>
            <SumType>Total</SumType>
            <Reasons>
                <Reason>0</Reason>
                <Reason>99</Reason>
            </Reasons>
        </FormItem>
        <FormItem type="&lt;&lt;AM/PM Attend - Abs/Tdy&gt;&gt;" @>
            <BeginDay>1</BeginDay>
            <EndDay>40</EndDay>
            <LessGreaterChoice>
                <EQ>0.5</EQ>
            </LessGreaterChoice>
            <ExcusedChoice>Both</ExcusedChoice>
            <IncludeSummary>N</IncludeSummary>
            <IncludeDetail>Y</IncludeDetail>
            <OnlyCountFullDays>Y</OnlyCountFullDays>
            <PeriodsToCheck>3</PeriodsToCheck>
            <SumType>Period</SumType>
            <Reasons />
        </FormItem>
        <FormItem type="&lt;&lt;State ID&gt;&gt;" @ />
        <FormItem type="Text" top="-3" left="0" height="-15" width="96" fontFamily='Times &quot;New&quot;' fontStyleBold="Y" fontStyleItalic="Y" fontStyleUnderline="Y" fontPtSize="14" fontAlignment="Center" frame="Y">  Mom &amp; Dad | 5%&#x0D;&#x0A;  &lt;)xml"
                                         "\xE9"
                                         R"xml(&gt;  </FormItem>
        <FormItem type="Text" @ />
        <FormItem type="&lt;&lt;Custom Field 4&gt;&gt;" @ />
    </FormItems>
    <MailingLabel type="Mailing Label" top="723" left="90" height="51" width="180" fontFamily="" fontStyleBold="N" fontStyleItalic="N" fontStyleUnderline="N" fontPtSize="9" fontAlignment="Left" frame="N" />
    <PageOrientation>Landscape</PageOrientation>
    <FormSize>Legal</FormSize>
</StudentDesignForm>
)xml");

const std::string reportCard = document(R"xml(
<ReportCardForm>
    <FormItems>
        <FormItem type="Class">
            <ClassGroupID>1</ClassGroupID>
            <GradeSchemeType>2</GradeSchemeType>
            <ClassItems>
                <ClassFormItem type="BOX" @ />
                <ClassFormItem type="S1ExGrade" @ />
                <ClassFormItem type="BEN_RESULT" @>
                    <SubjectAreaID>MA</SubjectAreaID>
                    <StandardID>1.1</StandardID>
                    <BenchmarkGroupID></BenchmarkGroupID>
                    <BenchmarkID>a</BenchmarkID>
                    <BenchmarkInstanceID>Any</BenchmarkInstanceID>
                    <Term>Q1</Term>
                    <Style>Checkbox</Style>
                </ClassFormItem>
                <ClassFormItem type="STD_COMMENT" @>
                    <SubjectAreaID>MA</SubjectAreaID>
                    <StandardID>1.1</StandardID>
                    <StandardInstanceID>G004</StandardInstanceID>
                    <Term>Any</Term>
                    <Style>ResultID</Style>
                </ClassFormItem>
            </ClassItems>
        </FormItem>
        <FormItem type="Honor Roll Status" @>Congratulations!</FormItem>
        <FormItem type="&lt;&lt;Attendance&gt;&gt;" @>
            <AbsenceChoice>Absent</AbsenceChoice>
            <ExcusedChoice>Exc</ExcusedChoice>
            <Term>Any</Term>
        </FormItem>
    </FormItems>
    <PageOrientation>Portrait</PageOrientation>
    <FormSize>Letter</FormSize>
</ReportCardForm>
)xml");

const std::string standardsCard = document(R"xml(
<SnB_ReportCardForm>
    <FormItems>
        <FormItem type="&lt;&lt;Benchmark&gt;&gt;" @>
            <SubjectAreaID>MA</SubjectAreaID>
            <StandardID>1.1</StandardID>
            <BenchmarkGroupID>G</BenchmarkGroupID>
            <BenchmarkID>a</BenchmarkID>
        </FormItem>
        <FormItem type="&lt;&lt;Standard Result&gt;&gt;" @>
            <SubjectAreaID>MA</SubjectAreaID>
            <StandardID>1.1</StandardID>
            <StandardInstanceID>C012</StandardInstanceID>
            <Term>T3</Term>
            <Style>ResultID</Style>
        </FormItem>
        <FormItem type="&lt;&lt;Course Grade&gt;&gt;" @>
            <Term>S1</Term>
            <CourseNums>
                <CourseNum>12</CourseNum>
                <CourseNum>599</CourseNum>
            </CourseNums>
        </FormItem>
        <FormItem type="&lt;&lt;Course Name&gt;&gt;" @ />
    </FormItems>
    <PageOrientation>Portrait</PageOrientation>
    <FormSize>Letter</FormSize>
</SnB_ReportCardForm>
)xml");

const std::pair<const FormType&, const std::string&> documents[] = {
    {StuInfoForms, studentForm}, {ReportCardForms, reportCard}, {SnBForms, standardsCard}};

// One item of each kind, with everything that is stored for it.
std::vector<FormItem> everyKind(const FormType& type) {
  const SBItemReference benchmark{{"MA", "1", "G", "a", "G004"}, "Q1"}, standard{{"MA", "1"}, "", true};
  std::vector<FormItem> items;
  for (const ItemKind& kind : type.kinds) {
    if (kind.retired || (kind.known && !kind.known())) continue;
    FormItem item{
        .kind = kind.number, .rect = {20, 10, 116, 25}, .font = {.weight = 700, .faceName = "Arial"}, .value1 = 3};
    if (kind.text) item.text = "a  b ";
    if (kind.number == type.group) item.group = {2, 1, "BOX"};
    if (kind.number == type.customField) item.customField = 12;
    if (kind.name == std::string_view("<<Attendance>>")) item.attendance = {'A', 'U', "Q2"};
    if (&type == &StuInfoForms && kind.number >= 138 && kind.number != 141) {
      const bool byPeriod = kind.number < 142;
      item.summary = {byPeriod ? "YN" : "YNY", "3", "44", "1", "1.5", "3", "1", "2", std::string(100, '0')};
      if (byPeriod) item.summary[SummaryReasons][7] = '1';
    }
    if (&type == &SnBForms && kind.number >= 22 && kind.number <= 26)
      item.sb = kind.number <= 23 ? benchmark : standard;
    if (&type == &SnBForms && (kind.number == 21 || kind.number == 24))
      item.sb = {{"MA", "1", kind.number == 21 ? "G" : "", kind.number == 21 ? "a" : ""}, "", kind.number == 24};
    if (&type == &SnBForms && kind.number >= 30) item.courses = {{5, 7, 599}, kind.number % 2 ? "S1" : ""};
    items.push_back(item);
  }
  if (type.group < 0) return items;
  FormItem part{.kind = type.group, .rect = {1, 2, 3, 4}, .value1 = 3};
  for (const char* field : {"TXT", "LINE", "Name (All)"}) {
    part.group = {2, 1, field};
    part.text = field == std::string_view("TXT") ? std::optional<std::string>("Name") : std::nullopt;
    items.push_back(part);
  }
  if (&type == &ReportCardForms) {
    part.group.field = "BEN_RESULT";
    part.sb = benchmark;
    items.push_back(part);
  }
  return items;
}
}  // namespace

TEST_F(StoredForms, DocumentsComeBackByteForByte) {
  for (const auto& [type, text] : documents) {
    Form form = open(type);
    ASSERT_TRUE(Form_FromXml(form, text)) << type.root;
    EXPECT_EQ(Form_ToXml(form), text);
  }
}

TEST_F(StoredForms, EveryKindIsStoredInBothWays) {
  for (const FormType* type : {&StuInfoForms, &ReportCardForms, &SnBForms}) {
    Form form = open(*type), fromXml = open(*type), fromText = open(*type);
    form.items = everyKind(*type);
    ASSERT_TRUE(Form_FromXml(fromXml, Form_ToXml(form)));
    ASSERT_TRUE(Form_FromSettingsText(fromText, Form_ToSettingsText(form)));
    ASSERT_EQ(fromXml.items.size(), form.items.size());
    ASSERT_EQ(fromText.items.size(), form.items.size());
    for (std::size_t n = 0; n < form.items.size(); ++n) {
      const FormItem& item = form.items[n];
      EXPECT_THAT(fromXml.items, testing::Contains(item)) << type->root << " " << item.kind << item.group.field;
      EXPECT_EQ(fromText.items[n], item) << type->root << " " << item.kind << item.group.field;
    }
  }
}

TEST_F(StoredForms, OddTextsSurvive) {
  Form form = open(StuInfoForms);
  for (const std::string text : {"A &#x41; B", "\r\n  \xE9\x80|", "&amp;", "]]>", "\x01"}) {
    form.items = {{.kind = 0, .text = text}};
    ASSERT_TRUE(Form_FromXml(form, Form_ToXml(form)));
    EXPECT_EQ(form.items[0].text, text);
  }
}

TEST_F(StoredForms, DamagedDocumentsAreRefusedAsAWhole) {
  for (const auto& [type, text] : documents) {
    const std::size_t end = text.size() - 2;  // the last tag
    Form form = open(type);
    form.items.resize(3);
    for (std::size_t cut = 0; cut < end; cut += 1 + cut / 40) {
      UiScript ui;
      ui.answer("An error occurred parsing the selected report template.  ");
      EXPECT_FALSE(Form_FromXml(form, text.substr(0, cut))) << cut;
    }
    EXPECT_EQ(form.items.size(), 3u);
    EXPECT_TRUE(Form_FromXml(form, text.substr(0, end)));
    UiScript ui;
    ui.answer("Bad root: Other").answer("Error in Emergency Card: ");
    EXPECT_FALSE(Form_FromXml(form, "<Other />"));
    EXPECT_FALSE(Form_FromXml(form, "<" + std::string(type.root) + " a=b"));
  }
}

TEST_F(StoredForms, EndlessNestingIsRefused) {
  for (const char* level : {"<a>", "<a b='/>'>", "<a><!-- > </a> -->", "<a><![CDATA[></a>]]>"}) {
    std::string text = "<StudentDesignForm>";
    for (int n = 0; n < 50'000; ++n) text += level;
    Form form = open(StuInfoForms);
    UiScript ui;
    ui.answer("nested too deeply");
    EXPECT_FALSE(Form_FromXml(form, text)) << level;
  }
}

TEST_F(StoredForms, WhatNobodyKnowsIsPassedOver) {
  Form form = open(StuInfoForms);
  UiScript ui;
  ui.answer("custom fields that this school year does not use. You will neither see nor print them.");
  ASSERT_TRUE(Form_FromXml(form, document(R"xml(
<?xml version="1.0"?><!-- by hand -->
<studentdesignform more="1"><Unknown><Text/></Unknown>
<FormSize> Legal
</FormSize>
<FormItems><FormItem type="text" glow="Y" @>A<B/></FormItem><Other type="&lt;&lt;LOCKER&gt;&gt;" @/>
<FormItem type="&lt;&lt;Shoe Size&gt;&gt;" @/><FormItem @/><FormItem type="Text" top="1"/>
<FormItem type="&lt;&lt;Custom Field 99&gt;&gt;" @/>
<FormItem type="Contact"><ContactItems><ContactFormItem type="BOX" @/></ContactItems></FormItem>
<FormItem type="Text" top="12px" left="" height="99999999999" width="1" fontPtSize="9" fontAlignment="left" frame="Yes"/>
</FormItems></studentdesignform>)xml")));
  ASSERT_EQ(form.items.size(), 3u);
  EXPECT_EQ(form.items[0].text, "A");
  EXPECT_EQ(form.items[1].kind, 16);
  EXPECT_EQ(form.items[2].rect, (Rect{0, 12, 1, 12 + 32767}));
  EXPECT_EQ(form.items[2].alignment, AlignedLeft);
  EXPECT_EQ(form.items[2].frame, 1);
  EXPECT_EQ(form.size, 2);
  EXPECT_EQ(form.orientation, 1);
}

TEST_F(StoredForms, AThousandItemsAtMost) {
  Form form = open(StuInfoForms);
  form.items.assign(1005, {.kind = 0, .text = "x"});
  const std::string text = Form_ToXml(form), older = Form_ToSettingsText(form);
  UiScript ui;
  ui.answer("more than 1000 items").answer("more than 1000 items");
  ASSERT_TRUE(Form_FromXml(form, text));
  EXPECT_EQ(form.items.size(), 1000u);
  ASSERT_TRUE(Form_FromSettingsText(form, older));
  EXPECT_EQ(form.items.size(), 1000u);
}

TEST_F(StoredForms, RightsAndBuildingsLeaveItemsOut) {
  Form form = open(StuInfoForms);
  for (const int kind : {53, 54, 58, 59, 132, 133, 62, 62, 138, 141, 142, 4})
    form.items.push_back({.kind = kind, .customField = 12, .summary = {kind == 138 || kind == 142 ? "YN" : ""}});
  const std::string text = Form_ToXml(form);
  SessionPrivileges = {};
  UiScript ui;
  ui.answer("period attendance data items").answer(" attendance data items").answer("sensitive data items");
  ui.answer("sensitive data items").answer("older health data items that have been retired");
  ui.answer("health data items for which you do not have privileges. You will neither see nor print them.");
  ui.answer("custom fields for another building.");
  ASSERT_TRUE(Form_FromXml(form, text, false));
  ASSERT_EQ(form.items.size(), 2u);
  EXPECT_EQ(form.items[0].kind, 4);
  EXPECT_EQ(form.items[1].kind, 141);

  Form card = open(ReportCardForms);
  ui.answer("Standards and Benchmarks data items");
  ASSERT_TRUE(Form_FromXml(card, reportCard));
  EXPECT_EQ(card.items.size(), 4u);
}

// A text as other programs wrote it, with a summary whose parts were sent to the back.
TEST_F(StoredForms, OlderTexts) {
  const std::string place = "|1.0000|0.5000|0.2083|2.0000|3|0|-12,0,0,0,700,1,0,0,0,0,0,0,0,Arial|9|-2|0|";
  const auto item = [&](const std::string& name, const std::string& rest) {
    return "LabelPick\t" + name + place + rest + "\x1C";
  };
  const std::string text = "5Stu_Info_Forms_Report_Settings_File\tV1.0\r" + item("Text", "text|Dear") +
                           item("<<Per Attend - Absences>>", "pa_absent|BD|7|None") +
                           item("<<Per Attend - Absences>>", "pa_absent|BOX|YN|None") + item("<<Custom Field 2>>", "") +
                           item("Contact", "contact|1| |0|None") + "mailLabel\tLabel" + place +
                           "mailLabel|\x1CWinPageSetup\tabc\x1C";
  Form form = open(StuInfoForms);
  ASSERT_TRUE(Form_FromSettingsText(form, text));
  ASSERT_EQ(form.items.size(), 5u);
  EXPECT_EQ(form.items[0].text, "Dear");
  EXPECT_EQ(form.items[0].rect, (Rect{36, 72, 180, 87}));
  EXPECT_EQ(form.items[0].font, (LogFont{.height = -12, .weight = 700, .italic = 1, .faceName = "Arial"}));
  EXPECT_EQ(form.items[1].summary[SummaryBeginDay], "7");
  EXPECT_EQ(form.items[2].customField, 4);
  EXPECT_EQ(form.items[3].group, (GroupPart{1, 0, ""}));
  EXPECT_EQ(form.items[4].kind, 4);
  EXPECT_EQ(form.winPageSetup, "abc");
  ASSERT_TRUE(Form_FromSettingsText(form, text.substr(0, text.find("ear"))));
  EXPECT_TRUE(form.items.empty()) << "cut inside its first record";

  UiScript ui;
  ui.answer("Unknown record type").answer("Unable to read the header record");
  EXPECT_TRUE(Form_FromSettingsText(form, "5Stu\tV1.0\rListPick\tabc\x1CLabelPick\tText|1.0\x1C"));
  EXPECT_TRUE(form.items.empty());
  EXPECT_FALSE(Form_FromSettingsText(form, "5Stu"));
}
