#include "forms/storage/form_document.h"

#include <tinyxml.h>

#include <algorithm>
#include <map>
#include <utility>

#include "forms/storage/form_reading.h"
#include "forms/storage/stored_values.h"
#include "platform/alerts.h"

using namespace forms;

namespace {
constexpr std::pair<int, const char*> alignments[] = {
    {AlignedLeft, "Left"}, {AlignedRight, "Right"}, {AlignedCenter, "Center"}, {AlignedDefault, "Default"}};

int alignmentOf(const char* word) {
  for (const auto& [code, known] : alignments)
    if (!Str_CompareNoCase(known, word)) return code;
  return AlignedDefault;
}
const char* wordOf(int alignment) {
  for (const auto& [code, word] : alignments)
    if (code == alignment) return word;
  return "Default";
}

void writePlaceAndLooks(TiXmlElement& e, const FormItem& item, const std::string& type) {
  const auto flag = [&](const char* name, bool on) { e.SetAttribute(name, on ? "Y" : "N"); };
  e.SetAttribute("type", type);
  e.SetAttribute("top", item.rect.top);
  e.SetAttribute("left", item.rect.left);
  e.SetAttribute("height", item.rect.height());
  e.SetAttribute("width", item.rect.width());
  e.SetAttribute("fontFamily", item.font.faceName.str());
  flag("fontStyleBold", item.font.weight == 700);
  flag("fontStyleItalic", item.font.italic != 0);
  flag("fontStyleUnderline", item.font.underline != 0);
  e.SetAttribute("fontPtSize", item.pointSize);
  e.SetAttribute("fontAlignment", wordOf(item.alignment));
  flag("frame", item.frame == 1);
}

// False: something that every item needs is missing.
bool readPlaceAndLooks(const TiXmlElement& e, FormItem& item) {
  for (const char* needed : {"top", "left", "height", "width", "fontPtSize", "fontAlignment", "frame"})
    if (!e.Attribute(needed)) return false;
  const auto number = [&](const char* name) { return NumberOf(e.Attribute(name)); };
  const auto flag = [&](const char* name) { return e.Attribute(name) && *e.Attribute(name) == 'Y'; };
  const int top = number("top"), left = number("left");
  item.rect = {left, top, left + number("width"), top + number("height")};
  item.font.faceName = e.Attribute("fontFamily") ? e.Attribute("fontFamily") : "Arial";
  item.font.weight = flag("fontStyleBold") ? 700 : 0;
  item.font.italic = flag("fontStyleItalic");
  item.font.underline = flag("fontStyleUnderline");
  item.pointSize = number("fontPtSize");
  item.alignment = alignmentOf(e.Attribute("fontAlignment"));
  item.frame = flag("frame");
  item.value1 = 3;
  return true;
}

struct GroupElements {  // "ContactGroupID" and so on
  std::string type, id, groupType, items, item;
  explicit GroupElements(const FormType& of)
      : type(FindKind(of, of.group)->name),
        id(type + "GroupID"),
        groupType(&of == &ReportCardForms ? "GradeSchemeType" : type + "Type"),
        items(type + "Items"),
        item(type + "FormItem") {}
};

std::string typeOf(const FormType& type, const FormItem& item) {
  if (item.kind == type.group) return item.group.field;
  return item.kind == type.customField ? Fmt(CustomFieldKind, item.customField) : FindKind(type, item.kind)->name;
}

void writeItem(TiXmlElement& parent, const std::string& element, const FormType& type, const FormItem& item) {
  TiXmlElement& e = AddElement(parent, element);
  writePlaceAndLooks(e, item, typeOf(type, item));
  if (item.text) {
    if (item.kind == type.group) AddElement(e, "DisplayText", *item.text);
    if (FindKind(type, item.kind)->text) AddText(e, *item.text);
  }
  if (const StoredKind* stored = FindStored(type, item)) WriteValues(e, item, *stored);
  if (const SummaryKind* summary = FindSummary(type, item.kind)) WriteSummary(e, item, *summary);
}

void writeGroups(TiXmlElement& parent, const Form& form) {
  std::map<int, int> types;  // by the group's id
  for (const FormItem& item : form.items)
    if (item.kind >= 0 && item.kind == form.type.group) types.emplace(item.group.id, item.group.type);
  for (const auto& [id, type] : types) {
    const GroupElements names(form.type);
    TiXmlElement& group = AddElement(parent, "FormItem");
    group.SetAttribute("type", names.type);
    AddElement(group, names.id, std::to_string(id));
    AddElement(group, names.groupType, std::to_string(type));
    TiXmlElement& items = AddElement(group, names.items);
    for (const FormItem& item : form.items)
      if (item.kind == form.type.group && item.group.id == id) writeItem(items, names.item, form.type, item);
  }
}

void writeItems(TiXmlElement& parent, const Form& form) {
  writeGroups(parent, form);
  for (const SummaryKind& kind : SummaryKinds)
    for (const FormItem& item : form.items)
      if (item.kind == kind.kind && FindSummary(form.type, item.kind)) writeItem(parent, "FormItem", form.type, item);
  for (const FormItem& item : form.items)
    if (item.kind >= 0 && item.kind != form.type.group && item.kind != form.type.mailingLabel &&
        !FindSummary(form.type, item.kind))
      writeItem(parent, "FormItem", form.type, item);
}

class DocumentReader {
 public:
  DocumentReader(const Form& form, bool sameBuilding) : type_(form.type), items_(form, sameBuilding) {}

  void read(const TiXmlElement& root, Form& form) {
    for (auto* e = root.FirstChildElement("MailingLabel"); e; e = e->NextSiblingElement("MailingLabel"))
      if (FormItem item{.kind = type_.mailingLabel}; item.kind >= 0 && readPlaceAndLooks(*e, item)) items_.add(item);
    const TiXmlElement* list = root.FirstChildElement("FormItems");
    for (auto* e = list ? list->FirstChildElement("FormItem") : nullptr; e; e = e->NextSiblingElement()) readItem(*e);
    items_.finish(form);
  }

 private:
  void readItem(const TiXmlElement& e) {
    FormItem item;
    if (!e.Attribute("type") || !items_.identify(item, e.Attribute("type"))) return;
    if (item.kind == type_.group) return readGroup(e);
    if (!readPlaceAndLooks(e, item)) return;
    if (FindKind(type_, item.kind)->text && e.GetText()) item.text = e.GetText();
    readValues(e, std::move(item));
  }

  void readGroup(const TiXmlElement& group) {
    const GroupElements names(type_);
    const TiXmlElement *id = group.FirstChildElement(names.id), *groupType = group.FirstChildElement(names.groupType),
                       *list = group.FirstChildElement(names.items);
    if (!id || !groupType || !list) return;
    for (auto* e = list->FirstChildElement(names.item); e; e = e->NextSiblingElement()) {
      FormItem item{.kind = type_.group, .group = {NumberOf(CodeOf(id)), NumberOf(CodeOf(groupType)), ""}};
      if (!e->Attribute("type") || !readPlaceAndLooks(*e, item)) continue;
      item.group.field = e->Attribute("type");
      if (IsTextItem(type_, item)) item.text = TextOf(e->FirstChildElement("DisplayText"));
      readValues(*e, std::move(item));
    }
  }

  void readValues(const TiXmlElement& e, FormItem item) {
    if (const StoredKind* stored = FindStored(type_, item)) ReadValues(e, item, *stored);
    if (const SummaryKind* summary = FindSummary(type_, item.kind)) ReadSummary(e, item, *summary);
    items_.add(std::move(item));
  }

  const FormType& type_;
  FormReading items_;
};

std::size_t endOfTag(std::string_view text, std::size_t at) {  // a ">" in quotes doesn't count
  at = text.find_first_of(">\"'", at);
  while (at < text.size() && text[at] != '>') {
    const std::size_t endOfQuote = std::min(text.find(text[at], at + 1), text.size());
    at = text.find_first_of(">\"'", endOfQuote + 1);
  }
  return at;
}

// The parser recurses for every nested element, however many there are.
bool isNestedTooDeeply(std::string_view text) {
  constexpr int deepest = 100;
  int depth = 0;
  for (std::size_t at = text.find('<'); at < text.size() && depth <= deepest; at = text.find('<', at)) {
    const std::string_view tag = text.substr(at);
    if (tag.starts_with("<!") || tag.starts_with("<?") || tag.starts_with("</")) {
      if (tag.starts_with("</")) depth = std::max(depth - 1, 0);
      at = text.find(tag.starts_with("<!--") ? "-->" : tag.starts_with("<![CDATA[") ? "]]>" : ">", at);
    } else {
      at = endOfTag(text, at);
      if (at < text.size() && text[at - 1] != '/') ++depth;
    }
  }
  return depth > deepest;
}

void readChoice(const TiXmlElement& root, const char* element, const char* second, int& choice) {
  if (const TiXmlElement* e = root.FirstChildElement(element)) choice = Str_CompareNoCase(CodeOf(e), second) ? 1 : 2;
}
}  // namespace

std::string Form_ToXml(const Form& form) {
  TiXmlDocument document;
  TiXmlElement& root = AddElement(document, form.type.root);
  writeItems(AddElement(root, "FormItems"), form);
  for (const FormItem& item : form.items)
    if (item.kind >= 0 && item.kind == form.type.mailingLabel) writeItem(root, "MailingLabel", form.type, item);
  AddElement(root, "PageOrientation", form.orientation == 2 ? "Landscape" : "Portrait");
  AddElement(root, "FormSize", form.size == 2 ? "Legal" : "Letter");
  TiXmlPrinter printer;
  printer.SetLineBreak("\r\n");
  document.Accept(&printer);
  return printer.Str();
}

bool Form_FromXml(Form& form, std::string_view text, bool sameBuilding) {
  TiXmlBase::SetCondenseWhiteSpace(false);  // for the whole library
  TiXmlDocument document;
  const bool tooDeep = isNestedTooDeeply(text);
  if (!tooDeep) document.Parse(std::string(text).c_str(), nullptr, TIXML_ENCODING_LEGACY);
  if (tooDeep || document.Error()) {
    WarningBox(Fmt("An error occurred parsing the selected report template.  Error in %s: %s", form.name.c_str(),
                   tooDeep ? "Elements are nested too deeply." : document.ErrorDesc()));
    return false;
  }
  const TiXmlElement* root = document.RootElement();
  const std::string name = root ? root->ValueStr() : "";
  if (Str_CompareNoCase(name, form.type.root)) {
    WarningBox("An error occurred parsing the selected report template.  Bad root: " + name);
    return false;
  }
  readChoice(*root, "PageOrientation", "Landscape", form.orientation);
  readChoice(*root, "FormSize", "Legal", form.size);
  DocumentReader(form, sameBuilding).read(*root, form);
  return true;
}
