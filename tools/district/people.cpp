#include "people.h"

#include <algorithm>
#include <array>

#include "platform/text.h"

namespace {
constexpr std::string_view lastNames[] = {
    "Johnson",     "Anderson",   "Olson",       "Peterson",  "Nelson",   "Larson",    "Miller",    "Schmidt",
    "Hanson",      "Carlson",    "Smith",       "Meyer",     "Swanson",  "Jensen",    "Erickson",  "Becker",
    "Garcia",      "Schroeder",  "Vang",        "Lindstrom", "Brown",    "Mueller",   "Thompson",  "Gustafson",
    "Martinez",    "Klein",      "Wagner",      "Lund",      "Xiong",    "Berg",      "Hoffman",   "Williams",
    "Petersen",    "Hernandez",  "Lee",         "Schultz",   "Koch",     "Nygaard",   "Weber",     "Dahl",
    "Ali",         "Novak",      "Fischer",     "Halvorson", "Lopez",    "Kowalski",  "Hassan",    "Bauer",
    "Christensen", "Moore",      "Haugen",      "Moua",      "Krueger",  "Stein",     "Rodriguez", "Engstrom",
    "Nguyen",      "Sorenson",   "Schneider",   "Davis",     "Lindberg", "Keller",    "Mohamed",   "Ostby",
    "Richter",     "O'Brien",    "Yellow Hawk", "Taylor",    "Knutson",  "Hartmann",  "Thao",      "Bergstrom",
    "Murphy",      "Zimmerman",  "Red Elk",     "Holm",      "Wolf",     "Kaiser",    "Sullivan",  "Abdi",
    "Vogel",       "Tran",       "Stenberg",    "Kelly",     "Brandt",   "Ramirez",   "Voss",      "Whitefeather",
    "Lang",        "Sandvik",    "Ryan",        "Dvorak",    "Huber",    "Nordquist", "Yang",      "Albrecht",
    "Kramer",      "Flores",     "Solberg",     "Busch",     "Walker",   "Kjelland",  "Franke",    "Martin",
    "Van Dyke",    "Hagen",      "Pham",        "Ziegler",   "Sather",   "Oakes",     "Ruiz",      "Thorson",
    "Wurtz",       "McAllister", "Ulrich"};

constexpr std::string_view girls[] = {
    "Emma",     "Olivia",   "Ava",    "Sophia", "Emily",   "Grace",     "Abigail", "Ella",   "Madison",  "Hannah",
    "Isabella", "Anna",     "Lily",   "Chloe",  "Addison", "Elizabeth", "Natalie", "Sarah",  "Samantha", "Alyssa",
    "Maya",     "Brooklyn", "Claire", "Lauren", "Nora",    "Evelyn",    "Megan",   "Leah",   "Allison",  "Faith",
    "Avery",    "Kaylee",   "Sofia",  "Amina",  "Kendra",  "Paige",     "Mai",     "Taylor", "Greta",    "Ingrid",
    "Julia",    "Kate",     "Lucia",  "Morgan", "Pa Nhia", "Rachel",    "Sydney",  "Violet", "Winona",   "Zahra"};
constexpr std::string_view boys[] = {
    "Jacob",  "Ethan",     "Noah",    "Logan",   "William", "Mason",  "Owen",   "Benjamin", "Samuel",  "Jack",
    "Carter", "Alexander", "Liam",    "Henry",   "Andrew",  "Tyler",  "Lucas",  "Isaac",    "Gavin",   "Joseph",
    "Dylan",  "Evan",      "Caleb",   "Nathan",  "Hunter",  "Wyatt",  "Ryan",   "Levi",     "Charles", "Austin",
    "Cole",   "Eli",       "Matthew", "Gabriel", "Connor",  "Parker", "Thomas", "Leo",      "Abdi",    "Anders",
    "Brody",  "Carlos",    "Diego",   "Finn",    "Garrett", "Kou",    "Lars",   "Mateo",    "Soren",   "Tou"};
constexpr std::string_view women[] = {
    "Jennifer", "Amy",       "Michelle", "Lisa",      "Heather", "Angela", "Melissa", "Jessica", "Sarah",  "Nicole",
    "Karen",    "Stephanie", "Kimberly", "Christine", "Rebecca", "Laura",  "Susan",   "Tammy",   "Julie",  "Rachel",
    "Maria",    "Kristin",   "Andrea",   "Dawn",      "Mary",    "Erin",   "Brenda",  "Carla",   "Fatima", "Mee"};
constexpr std::string_view men[] = {"Michael", "Jason", "David", "Christopher", "James",   "Brian", "Robert", "Matthew",
                                    "Eric",    "Scott", "John",  "Jeffrey",     "Daniel",  "Mark",  "Steven", "Chad",
                                    "Thomas",  "Kevin", "Paul",  "Ryan",        "Timothy", "Todd",  "Jose",   "Craig",
                                    "Erik",    "Peter", "Gary",  "Omar",        "Chue",    "Luis"};

constexpr std::string_view streets[] = {"Main St",    "Oak St",     "Maple Ave",    "Lake St",        "Park Ave",
                                        "Church St",  "Elm St",     "Pine St",      "Washington Ave", "River Rd",
                                        "Cedar St",   "Prairie Ln", "Lincoln Ave",  "School St",      "Birch Ln",
                                        "Mill St",    "Sunset Dr",  "Highland Ave", "Spruce St",      "Depot St",
                                        "Willow Way", "Meadow Ln",  "Hillcrest Dr", "Railroad Ave",   "Aspen Ct"};

constexpr StateText states[] = {
    {1, "MN", "Pine Lake Public Schools", "Pine Lake", "Hackett", "56478", "218", 2187, "2187", "01"},
    {2, "SD", "Prairie Butte School District", "Prairie Butte", "Long Creek", "57349", "605", 49012, "49012", "01"},
    {4, "IA", "Cedar Ridge Community Schools", "Cedar Ridge", "Marion Grove", "50677", "319", 1079, "1079", "01"},
    {5, "WI", "Birch River School District", "Birch River", "Stone Lake", "54819", "715", 485, "0485", "01"},
    {6, "NE", "Platte Bend Public Schools", "Platte Bend", "Sand Creek", "68847", "308", 625, "100625", "01"}};
}  // namespace

const StateText& StateTextOf(int state) {
  const auto found = std::ranges::find(states, state, &StateText::state);
  return found == std::end(states) ? states[0] : *found;
}

std::string_view Sample_LastName(Random& random) { return random.commonOf(lastNames); }

std::string_view Sample_FirstName(Random& random, char sex, int birthYear) {
  const bool adult = birthYear < 1998;
  using Names = std::span<const std::string_view>;
  if (sex == 'F') return random.commonOf(adult ? Names(women) : Names(girls));
  return random.commonOf(adult ? Names(men) : Names(boys));
}

char Sample_SexOfAdult(std::string_view firstName) { return std::ranges::count(men, firstName) ? 'M' : 'F'; }

std::string Sample_Street(Random& random, bool farm) {
  if (farm) return Fmt("%d County Road %d", random.from(10, 480) * 100 + random.below(99), random.from(2, 59));
  const std::string_view street = random.commonOf(streets);
  static constexpr const char* sides[] = {"", "", "N ", "S ", "E ", "W "};
  return Fmt("%d %s%.*s", random.from(1, 24) * 100 + random.from(1, 49) * 2, sides[random.below(6)],
             static_cast<int>(street.size()), street.data());
}

std::string Sample_Phone(Random& random, const StateText& state) {
  return Fmt("%s-555-%04d", state.areaCode, random.from(100, 199));
}
