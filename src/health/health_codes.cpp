#include "health/health_codes.h"

#include <array>
#include <iterator>

namespace {
// Records store positions in these tables, from 1: add only at the ends.
struct Category {
  const char* name = nullptr;
  std::array<const char*, 5> conditions{};
};
constexpr Category categories[] = {
    {"Health Alert", {"Emergency Plan", "Life-Threatening Condition", "Medical Device", "Activity Restriction"}},
    {"Allergy", {"Bee Sting", "Drug", "Environmental", "Food", "Latex"}},
    {"Respiratory", {"Asthma", "Bronchitis", "Cystic Fibrosis", "Exercise-Induced Asthma", "Reactive Airway"}},
    {"Behavioral", {"ADD", "ADHD", "Anxiety", "Depression", "Eating Disorder"}},
    {"Blood", {"Anemia", "Clotting Disorder", "Hemophilia", "Low White Count", "Sickle Cell"}},
    {"Bone/Joint", {"Arthritis", "Fracture", "Hip Disorder", "Knee Disorder", "Scoliosis"}},
    {"Cancer", {"Brain Tumor", "Leukemia", "Lymphoma", "Solid Tumor"}},
    {"Dental", {"Braces", "Caries", "Gum Disease", "Tooth Injury"}},
    {"Endocrine", {"Diabetes Type 1", "Diabetes Type 2", "Growth Disorder", "Hypoglycemia", "Thyroid Disorder"}},
    {"Digestive", {"Celiac Disease", "Inflammatory Bowel", "Irritable Bowel", "Reflux", "Ulcer"}},
    {"Hearing", {"Deafness", "Ear Infections", "Ear Tubes", "Hearing Aid", "Hearing Loss"}},
    {"Vision", {"Blindness", "Color Deficiency", "Contacts", "Glasses", "Lazy Eye"}},
    {"Genetic", {"Down Syndrome", "Fragile X", "Metabolic Disorder", "Turner Syndrome"}},
    {"Heart", {"Arrhythmia", "Congenital Defect", "High Blood Pressure", "Murmur", "Pacemaker"}},
    {"Immune System", {"Immune Deficiency", "Immunosuppressed", "Lupus", "Transplant"}},
    {"Infectious Disease", {"Chickenpox", "Hepatitis", "Mononucleosis", "Pertussis", "Tuberculosis"}},
    {"Kidney/Urinary", {"Bladder Infections", "Catheter", "Incontinence", "Kidney Disease"}},
    {"Muscular", {"Cerebral Palsy", "Muscular Dystrophy", "Spasticity", "Weakness"}},
    {"Neurological", {"Autism", "Concussion", "Headache", "Migraine", "Spina Bifida"}},
    {"Nutrition", {"Lactose Intolerance", "Overweight", "Special Diet", "Underweight"}},
    {"Seizures", {"Absence", "Epilepsy", "Febrile", "Tonic-Clonic"}},
    {"Skin", {"Acne", "Burns", "Eczema", "Hives", "Psoriasis"}},
    {"Speech", {"Aphasia", "Articulation", "Cleft Palate", "Stuttering"}},
};
constexpr const char* medicines[] = {"Allergy",     "Antibiotic", "Antidepressant", "Asthma Inhaler", "Asthma Oral",
                                     "Attention",   "Diabetes",   "Epinephrine",    "Heart",          "Hormone",
                                     "Pain Relief", "Seizure",    "Skin",           "Stomach"};
constexpr const char* exemptions[] = {"Religious", "Low Risk"};
constexpr int otherCondition = 9999;

auto at(const auto& table, int place) {
  using Entry = std::iter_value_t<decltype(std::begin(table))>;
  return place >= 1 && place <= std::ssize(table) ? table[static_cast<std::size_t>(place - 1)] : Entry{};
}
std::string textOf(const char* name) { return name ? name : ""; }
}  // namespace

std::string GetHealthConditionCategoryText(int code) {
  return code == OtherHealthCategory ? "Other" : textOf(at(categories, code).name);
}

std::string GetHealthConditionText(int code) {
  return code == otherCondition ? "Other" : textOf(at(at(categories, code / 100).conditions, code % 100));
}

std::string GetHealthMedicineCategoryText(int code) {
  return code == OtherHealthCategory ? "Other" : textOf(at(medicines, code));
}

std::string GetHealthExemptionText(int code) { return textOf(at(exemptions, code)); }
