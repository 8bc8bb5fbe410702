#include "forms/student_info/contact_fields.h"

#include "students/student_values.h"

namespace forms {
namespace {
enum PhoneKind { Home = 10, Work1 = 20, Work2 = 21, Cell1 = 30, Cell2 = 31 };

// Here, unlike in lists, no cell phone stands in for a missing home phone.
template <int kind>
std::string numberOf(const FoundContact& c, bool) {
  const ContactPhone* phone = FindContactPhone(c.contact, kind);
  return phone ? phone->Number.str() : "";
}
template <int kind>
std::string descriptionOf(const FoundContact& c, bool) {
  const ContactPhone* phone = FindContactPhone(c.contact, kind);
  return phone ? phone->Description.str() : "";
}
// Blocks for all contacts have no separate room for descriptions.
template <std::size_t n>
std::string phoneAt(const FoundContact& c, bool ofAll) {
  const ContactPhone& phone = c.contact.Phones[n];
  if (phone.Number.empty()) return "";
  return "(" + GetPhoneKindText(phone.Type) + ") " + phone.Number.str() + (ofAll ? " " + phone.Description.str() : "");
}
template <std::size_t n>
std::string descriptionAt(const FoundContact& c, bool) {
  return c.contact.Phones[n].Description.str();
}

constexpr struct {
  std::string_view name;
  std::string (*text)(const FoundContact&, bool ofAll);
} fields[] = {
    {"Name", [](const FoundContact& c, bool) { return FormatContactName(c.contact); }},
    {"Address", [](const FoundContact& c, bool) { return c.contact.Address.str(); }},
    {"City, State Zip", [](const FoundContact& c, bool) { return FormatCityStateZip(c.contact); }},
    {"City", [](const FoundContact& c, bool) { return c.contact.City.str(); }},
    {"State", [](const FoundContact& c, bool) { return c.contact.State.str(); }},
    {"Zip", [](const FoundContact& c, bool) { return c.contact.Zip.str(); }},
    {"PhoneHome", numberOf<Home>},
    {"PhoneWork1", numberOf<Work1>},
    {"PhoneWork2", numberOf<Work2>},
    {"PhoneCell1", numberOf<Cell1>},
    {"PhoneCell2", numberOf<Cell2>},
    {"PhHome Descr", descriptionOf<Home>},
    {"PhWork1 Descr", descriptionOf<Work1>},
    {"PhWork2 Descr", descriptionOf<Work2>},
    {"PhCell1 Descr", descriptionOf<Cell1>},
    {"PhCell2 Descr", descriptionOf<Cell2>},
    {"Phone1", phoneAt<0>},
    {"Phone2", phoneAt<1>},
    {"Phone3", phoneAt<2>},
    {"Phone4", phoneAt<3>},
    {"Phone1 Descr", descriptionAt<0>},
    {"Phone2 Descr", descriptionAt<1>},
    {"Phone3 Descr", descriptionAt<2>},
    {"Phone4 Descr", descriptionAt<3>},
    {"Type", [](const FoundContact& c, bool) { return ContactTypeName(c.link.RecordType); }},
    {"Relation", [](const FoundContact& c, bool) { return c.link.Description.str(); }},
    {"Email", [](const FoundContact& c, bool) { return c.contact.Email.str(); }},
    {"Password", [](const FoundContact& c, bool) { return PasswordText(c.contact.SupervisorPassword); }},
    {"Mailings", [](const FoundContact& c, bool) { return yOrN(c.link.IsIncludeInMailings); }},
    {"Reports", [](const FoundContact& c, bool) { return yOrN(c.link.IsIncludeInReports); }},
};

constexpr struct {
  const char *name, *shortName;
} types[] = {{"Any", "All"},    {"Primary", "Prim"}, {"Secondary", "Sec"}, {"Emergency", "Emer"},
             {"Doctor", "Doc"}, {"Storm", "Storm"},  {"Other", "Other"},   {"Lunch", "Lunch"}};
constexpr int kindsOfContacts = 8, contacts = 10;
}  // namespace

std::string ContactFieldText(std::string_view field, const FoundContact& contact) {
  const std::string_view name = field.substr(0, field.rfind(" ("));
  for (const auto& known : fields)
    if (known.name == name) return known.text(contact, field.ends_with(" (All)"));
  return "";
}

std::string ContactTypeName(int type) {
  if (type >= kindsOfContacts && type < kindsOfContacts + contacts)
    return Fmt("Contact %d", type - kindsOfContacts + 1);
  return type >= 0 && type < kindsOfContacts ? types[type].name : "";
}
std::string ContactTypeShortName(int type) {
  if (type >= kindsOfContacts && type < kindsOfContacts + contacts) return Fmt("Cont%d", type - kindsOfContacts + 1);
  return type >= 0 && type < kindsOfContacts ? types[type].shortName : "";
}

}  // namespace forms
