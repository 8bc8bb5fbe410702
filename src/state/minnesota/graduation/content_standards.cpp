#include "state/minnesota/graduation/content_standards.h"

#include <unordered_map>

#include "platform/text.h"

namespace graduation {
namespace {
constexpr ContentStandard catalog[] = {
    {"010401", "Reading Complex Information"},
    {"010402", "Technical Reading"},
    {"020401", "Academic Writing"},
    {"020402", "Technical Writing"},
    {"020403", "Public Speaking"},
    {"020404", "Interpersonal Communication"},
    {"030401", "Lit-Arts Cr-Perf - Dance"},
    {"030402", "Lit-Arts Cr-Perf - Music"},
    {"030403", "Lit-Arts Cr-Perf - Theater"},
    {"030404", "Lit-Arts Cr-Perf - Visual Arts"},
    {"030405", "Lit-Arts Cr-Perf - Media Arts"},
    {"030406", "Lit-Arts Ana-Int - Dance"},
    {"030407", "Lit-Arts Ana-Int - Music"},
    {"030408", "Lit-Arts Ana-Int - Theater"},
    {"030409", "Lit-Arts Ana-Int - Visual Arts"},
    {"030410", "Lit-Arts Ana-Int - Media Arts"},
    {"030411", "Lit-Arts Cr-Perf - Creative Writing"},
    {"030412", "Lit-Arts Ana-Int - Literature"},
    {"040401", "Chance-Data Handling"},
    {"040402", "Discrete Functions"},
    {"040403", "Algebraic Patterns"},
    {"040404", "Technical Applications"},
    {"040405", "Shape & Space & Measurement"},
    {"050401", "Math Research"},
    {"050402", "History of Science"},
    {"050403", "History Through Culture"},
    {"050404", "History of the Arts"},
    {"050405", "Recorders of History"},
    {"050406", "Issue Analysis"},
    {"050407", "World History and Cultures - Survey"},
    {"050408", "World History and Cultures - Indepth"},
    {"050410", "Research Process"},
    {"050411", "Social Science Processes"},
    {"050412", "Research & Business Plan"},
    {"050413", "Case Study"},
    {"050414", "New Product Development"},
    {"050415", "Market Research"},
    {"060401", "Concepts in Biology"},
    {"060402", "Concepts in Chemistry"},
    {"060403", "Earth and Space Systems"},
    {"060404", "Concepts in Physics"},
    {"060405", "Environmental Systems"},
    {"070401", "US Citizenship"},
    {"070402", "Diverse Perspectives"},
    {"070403", "Human Geography"},
    {"070404", "Institutions & Traditions in Society"},
    {"070405", "Community Interaction"},
    {"070406", "Themes of U.S. History"},
    {"080401", "Physical Education & Fitness"},
    {"080402", "Individual-Community Health"},
    {"080403", "Career Investigation"},
    {"080404", "Occupational Experience"},
    {"090401", "Economic Systems"},
    {"090402", "Natural-Managed Systems"},
    {"090403", "Personal-Family Financial Management"},
    {"090404", "Business Management"},
    {"090405", "Financial Systems"},
    {"090406", "Technical Systems"},
    {"100401", "World Language - Chinese"},
    {"100402", "World Language - French"},
    {"100403", "World Language - German"},
    {"100404", "World Language - Japanese"},
    {"100405", "World Language - Russian"},
    {"100406", "World Language - Spanish"},
    {"100407", "World Language - Other"},
    {"100408", "American Sign Language"},
    {"100409", "Technical Language"},
    {"010101", "Literal Comprehension"},
    {"010102", "Interpretation and Evaluation"},
    {"020101", "Writing and Speaking"},
    {"030101", "Artistic Creativity-Performance-Expression"},
    {"040101", "Number Sense"},
    {"040102", "Shape, Space, and Measurement"},
    {"050101", "Data Categorization-Classification-Recording"},
    {"060101", "Direct Science Experience"},
    {"070101", "Family, School, and Community"},
    {"080101", "Personal Health and Fitness"},
    {"090101", "Introduction to Technology"},
    {"100101", "World Language"},
    {"010201", "Literal Comprehension"},
    {"010202", "Interpretation and Evaluation"},
    {"020201", "Writing"},
    {"020202", "Speaking"},
    {"030201", "Artistic CreativityPerformance-Expression"},
    {"040201", "Shape, Space, and Measurement"},
    {"040202", "Number Sense"},
    {"040203", "Chance and Data Handling"},
    {"050201", "Media, Observation, and Investigation"},
    {"060201", "Living and Nonliving Systems"},
    {"070201", "Historical Events"},
    {"070202", "Geography and Citizenship"},
    {"080201", "Personal Health and Nutrition"},
    {"080202", "Physical Education and Fitness"},
    {"090201", "Technology Skills"},
    {"100201", "World Language"},
    {"010301", "Nonfiction"},
    {"010302", "Fiction"},
    {"010303", "Technical Reading"},
    {"020301", "Writing"},
    {"020302", "Interpersonal Communication"},
    {"030301", "Artistic Creativity and Performance"},
    {"030302", "Artistic Interpretation"},
    {"040301", "Space, Shape, and Measurement"},
    {"040302", "Number Sense"},
    {"040303", "Chance and Data Handling"},
    {"040304", "Patterns and Functions"},
    {"050301", "Direct Observation"},
    {"050302", "Accessing Information"},
    {"050303", "Controlled Experiments"},
    {"060301", "Living Systems"},
    {"060302", "Earth Systems"},
    {"060303", "Physical Systems"},
    {"070301", "Current Issue Analysis"},
    {"070302", "Geography and Culture"},
    {"070303", "History and Citizenship"},
    {"080301", "Personal Health"},
    {"080302", "Physical Education and Fitness"},
    {"080303", "Career Exploration"},
    {"090301", "Personal Resources"},
    {"090302", "Group Resources"},
    {"090303", "Informed Consumerism"},
    {"090304", "Technology Applications"},
    {"100301", "World Language"},
};

constexpr const char* areaNames[LearningAreas] = {"Read, Listen, and View", "Write and Speak",
                                                  "Arts and Literature",    "Mathematical Concepts and Applications",
                                                  "Inquiry and Research",   "Scientific Concepts and Applications",
                                                  "Social Studies",         "Physical Education and Lifetime Fitness",
                                                  "Economics and Business", "World Languages"};
constexpr const char* levelNames[] = {"High (9-12)", "Middle (6-8)", "Intermediate (4-5)", "Primary (K-3)"};
}  // namespace

const std::span<const ContentStandard> ContentStandardCatalog = catalog;

std::optional<int> FindContentStandardIndex(std::string_view number) {
  static const auto indexes = [] {
    std::unordered_map<std::string_view, int> all;
    for (int index = 0; const ContentStandard& standard : catalog) all.emplace(standard.number, index++);
    return all;
  }();
  const auto found = indexes.find(number);
  return found == indexes.end() ? std::nullopt : std::optional(found->second);
}

std::string LookupContentStandardTitle(std::string_view number) {
  const std::optional<int> index = FindContentStandardIndex(number);
  return index ? catalog[*index].title : "";
}

int LearningAreaOf(std::string_view number) { return Num_FromText(number.substr(0, 2)); }
std::string LearningAreaName(int area) { return area >= 1 && area <= LearningAreas ? areaNames[area - 1] : "??"; }

bool IsStandardOfLevel(std::string_view number, int level) { return number.size() > 3 && number[3] == '5' - level; }
std::string LevelName(int level) { return levelNames[level - HighLevel]; }
}  // namespace graduation
