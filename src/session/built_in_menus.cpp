#include "session/built_in_menus.h"

#include <algorithm>
#include <iterator>
#include <string_view>

namespace {
struct BuiltIn {
  int menuId;
  std::string_view items;  // separated by "|". Records store an item's position, so none may move; "(-" has one too
};
constexpr BuiltIn builtIn[] = {
    {2200, "0|1|2|3|4|5|6|7|8|9|10|11|12"},
    {3200, "mmddyy|yymmdd"},
    {4400, "<=|>="},
    {4600, "All|1|2|3|4|5"},
    {5500, "Quarters|Semesters|Trimesters|Six Weeks"},
    {5600, "Semesters|Trimesters"},
    {7300, "Regular|Raised|Lowered"},
    {7600,
     "Asian or Pacific Islander|Black|Caucasian|Other Race or Ethnicity|Hispanic|"
     "American Indian or Alaskan Native"},
    {7800, "All|0|1|2|3|4|5|6|7|8|9|10|11|12"},
    {7801, "All|0|1|2|3|4|5|6|7|8|9|10|11|12|Adults"},
    {9600, "Ranges|Random"},
    {13700, "Home|Unlisted|Work 1|Work 2|Cellular 1|Cellular 2|FAX|(-|Other|(-|Unknown"},
    {14400, "Paying Student|Free Student|Reduced Student|Paying Adult"},
    {14500, "0 Not eligible|1 Eligible for reduced|2 Eligible for free"},
    {14600,
     "1. Read, Listen, and View|2. Write and Speak|3. Arts and Literature|"
     "4. Mathematical Concepts and Applications|5. Inquiry and Research|"
     "6. Scientific Concepts and Applications|7. Social Studies|"
     "8. Physical Education and Lifetime Fitness|9. Economics and Business|10. World Languages"},
    {15000, "High (9-12)|Middle (6-8)|Intermediate (4-5)|Primary (K-3)"},
    {15300, "8|9|10"},
    {15400, "Normal|1.5|2|Compressed"},
    {16600, "Move students to a different section|Copy students into another section"},
    {17400, "All|Female|Male"},
    {18000, "Text|Numeric|Date"},
    {18100, "Approved for Free|Approved for Reduced Price|Denied because Income Too High|Denied Other..."},
    {19600, "All|Special Education|Non-Special Education"},
    {19700, "All|Free / Reduced|Full Pay"},
    {19800, "All|ELL|Non-ELL"},
    {21100, "All|Migrant|Non-Migrant"},
    // How transcript courses are classified.
    {6600,  // subject areas
     "Agriculture and Renewable Natural Resources|Business|Computer and Information Sciences|Construction Trades|"
     "Consumer and Homemaking Education|Cosmetology|Drafting|Elective Activities|"
     "Energy, Power, and Transportation Technologies|English Language and Literature|Fine and Performing Arts|"
     "Foreign Language and Literature|Graphic and Printing Communications|Health and Safety Education|"
     "Health Care Sciences|Industrial/Technology Education|Life and Physical Sciences|Marketing|Mass Communication|"
     "Mathematics|Military Science|Multi/Interdisciplinary Studies|Physical Education|Precision Metalwork|"
     "Public, Protective, and Social Services|Religious Education and Theology|Social Sciences and History|"
     "Special/Exceptional Education|Vocational Home Economics"},
    {6800,  // course levels
     "Information not collected|Remedial|Special Education|Basic|General|Honors|Gifted and talented|Untracked|"
     "Limited English/bilingual|Accepted as high school equivalent"},
    {6900,  // course delivery kinds
     "Local District Course|Postsecondary Enrollment Options|"
     "28E Agreement for Concurrent Credit / Not Career Academy course - offered by Community College|"
     "28E Agreement for High School Credit - offered by Community College|"
     "28E Agreement for High School Credit / Not Regional Academy course  - offered by another school district|"
     "Iowa Learning Online|Iowa Online AP Academy|Other|"
     "28E Agreement for Concurrent Credit / Career Academy - offered by community college|Regional Academy Course"},
    {7000,  // multi-term sequence
     "Course is not part of a multi-term|1st term of a multi-term|2nd term of a multi-term|"
     "3rd term of a multi-term|4th term of a multi-term|5th term of a multi-term|6th term of a multi-term"},
    {7100,  // multi-year sequence
     "Course is not part of a multi-year|1st year of a multi-year|2nd year of a multi-year|"
     "3rd year of a multi-year|4th year of a multi-year|5th year of a multi-year"},
    {9200,  // accreditation areas
     "Not Used for Accreditation|English / Language Arts|Fine Arts|Foreign Language|Health|Mathematics|"
     "Physical Education|Science|Social Studies|Vocational"},
    {10001,  // Agriculture and Renewable Natural Resources
     "Introduction to Agriculture|Agriculture - Comprehensive|Agriculture Mechanics/Equipment/Structures|"
     "Animal Production/Science|Plant Production/Science|Agricultural Production|Agricultural Management|"
     "General Horticulture|Ornamental Horticulture|(-|Wildlife Management|Forestry|Natural Resources Management|(-|"
     "Animal Processing|Agricultural Processing|(-|Agriculture - Related Subjects|Agriculture - OJT|"
     "Agriculture - Co-op|Agriculture - Other"},
    {10002,  // Business
     "Business/Office Career Exploration|Office Procedures - Comprehensive|Office Services|Keyboarding|"
     "Word Processing|Recordkeeping|Accounting|Notetaking|Shorthand|(-|Office Machines|(-|Introductory Business|"
     "Business Management|Entrepreneurship|Banking and Finance|(-|Business - Independent Study|Business - OJT|"
     "Business - Co-op|Business - Other"},
    {10003,  // Computer and Information Sciences
     "Basic Computer|General Computer Applications|Business Computer Applications|(-|Business Programming|"
     "Data Systems/Processing|Computer Graphics|Computing Systems|Computer Technology|Network Technology|(-|"
     "Computer Science / Programming|BASIC Programming|Pascal Programming|Computer Programming - Other Language|"
     "AP Computer Science|IB Computing Studies|(-|Computer and Information Sciences - Related Subjects|"
     "Computer and Information Sciences - Independent Study|Computer and Information Sciences - OJT|"
     "Computer and Information Sciences - Co-op|Computer and Information Sciences - Other"},
    {10004,  // Construction Trades
     "Construction Careers Exploration|Construction|(-|Carpentry|Framing Carpentry|ParticularTopics in Carpentry|"
     "Woodworking|Cabinetmaking|(-|Masonry|(-|Air Conditioning|Refrigeration|Heating|"
     "Air Conditioning/Refrigeration|Air Conditioning/Heating/Refrigeration|Heating/Ventilation/Air Conditioning|"
     "Particular Topics in HVACR|Plumbing|Plumbing and Heating|(-|Exploration of Electricity/Electronics|"
     "Electricity - Comprehensive|Residential Wiring|Industrial Electricity|Particular Topics in Electricity|(-|"
     "Electronics - General|Particular Topics in Electronics|(-|Electricity/Electronics - General|"
     "Particular Topics in Electricity/Electronics|(-|Building Maintenance|(-|"
     "Electricity/Electronics - Related Subjects|Construction Trades - Related Subjects|Construction Trades - OJT|"
     "Construction Trades - Co-op|Construction Trades - Other"},
    {10005,  // Consumer and Homemaking Education
     "Consumer Home Economics - General|Food & Nutrition|Food Science|Child Development/Parenting|Clothing/Sewing|"
     "(-|Life Skills|Self management|Family Living|Personal Development|Consumer Economics/Personal Finance|(-|"
     "Home Furnishing|Home Maintenance|Special Education Home Maintenance|"
     "Consumer and Homemaking Education - Integrated|(-|Consumer and Homemaking Education - Other"},
    {10006,  // Cosmetology
     "Cosmetology - Licensing|Barbering|Cosmetology - Non-licensing|Cosmetology - Nail Specialization|"
     "Cosmetology - Facial Specialization|(-|Cosmetology - Related Subjects|Cosmetology - OJT|Cosmetology - Co-op|"
     "Cosmetology - Other"},
    {10007,  // Drafting
     "Drafting Careers Exploration|Drafting - General|Drafting - Architectural|Drafting - Civil/Structural|"
     "Drafting - Electrical/Electronic|Drafting - Technical/Mechanical|CAD Design and Software|(-|"
     "Blueprint Reading - General|Blueprint Reading - Related|(-|Drafting - Related Subjects|"
     "Drafting - Independent Study|Drafting - OJT|Drafting - Co-op|Drafting - Other"},
    {10008,  // Elective Activities
     "Standardized Test Preparation|State Test Preparation|Study Skills|(-|Dropout Prevention Program|(-|"
     "Student Aide|Office Aide|Teacher Aide|Guidance Aide|Library/AVC Aide|(-|Tutoring Practicum|Tutorial|"
     "Study Hall|(-|Leadership|School Orientation|School Governance|(-|Community Service|"
     "Executive Internship with Seminar|Executive Internship without Seminar|(-|Values Clarification|Seminar|(-|"
     "Independent Research|Elective Activities - Other"},
    {10009,  // Energy, Power, and Transportation Technologies
     "Introduction to Automobiles|(-|Introduction to Mechanics/Transportation|Automotive Mechanics - Comprehensive|"
     "Particular Topics in Automotive Mechanics|Automotive Service|Diesel Mechanics - General|"
     "Particular Topics in Diesel Mechanics|Motorcycle Mechanics|Small Engine Mechanics|Marine Mechanics|(-|"
     "Aircraft Power Plant|Aircraft Airframe|(-|Automotive Detailing and Reconditioning|(-|"
     "Automotive Body Repair and Refinishing - General|Particular Topics in Automotive Body Repair and Refinishing|"
     "Boat Repair/Refinishing|(-|Aviation|Barge and Boat Operation|(-|Energy/Power|(-|"
     "Transportation Technology - Related Subjects|Transportation Technology - OJT|"
     "Transportation Technology - Co-op|Transportation Technology - Other"},
    {10010,  // English Language and Literature
     "English/Language Arts I (9th grade)|English/Language Arts II (10th grade)|"
     "English/Language Arts III (11th grade)|English/Language Arts IV (12th grade)|"
     "English/Literature ( lower level)|English/Literature (upper level)|English/Composition (lower level)|"
     "English/Composition (upper level)|Language Arts Laboratory|(-|Literature|Composition|"
     "AP English Language and Composition|AP English Literature and Composition|IB Language A (English)|(-|"
     "Creative Writing|Technical Writing|(-|Assisted Reading|Advanced Reading|(-|American Literature/History|"
     "Literature/Fine Arts|(-|English Morphology and Grammar|(-|English as a Second Language|(-|"
     "Business/Applied English|Applied Communications - AIT|(-|Public Speaking|Forensics - Inclusive|"
     "Forensics - Debate|Forensics - Individual Event|(-|English Aide|"
     "English Language and Literature - Independent Study|English Language and Literature - Other"},
    {10011,  // Fine and Performing Arts
     "Dance Technique|Dance Repertory|Expressive Movement|Dance Appreciation|Dance - Independent Study|"
     "Dance - Other|(-|Introduction to the Theater|Drama/Stagecraft - Comprehensive|Drama - Acting/Performance|"
     "Drama - Stagecraft|Directing|Playwriting|History and Literature of the Theater|"
     "Drama/Stagecraft - Independent Study|Drama/Stagecraft - Other|(-|General Band|Concert/Marching Band|"
     "Concert Band|Marching Band|Orchestra|Contemporary Band|Instrumental Ensembles|Piano|Guitar|"
     "Individual Technique - Instrumental Music|(-|Chorus|Vocal Ensembles|Individual Technique - Vocal Music|(-|"
     "Music Theory|AP Music Theory|IB Music|Music History/Appreciation|Music - Independent Study|Music - Other|(-|"
     "Art Appreciation|Art History|AP Art - History of Art|(-|Creative Art - Comprehensive|"
     "Creative Art - Drawing/Painting|Creative Art - Sculpture|Ceramics/Pottery|Printmaking/Graphics|Textiles|"
     "Crafts|(-|Photography|Film/Videotape|Computer-Assisted Art|(-|Art Portfolio|"
     "AP Studio Art - General Portfolio|AP Studio Art - Drawing Portfolio|IB Art/Design|"
     "Visual Art - Independent Study|Visual Art - Other|(-|Integrated Fine Arts|"
     "Fine and Performing Art - Related Subjects|Fine and Performing Art - Independent Study|"
     "Fine and Performing Art - Other"},
    {10012,  // Foreign Language and Literature
     "Spanish|AP Spanish Language|AP Spanish Literature|French|AP French Language|AP French Literature|Italian|(-|"
     "German|AP German Language|Portuguese|Russian|Other European languages|Latin|"
     "AP Latin (Vergil, Catullus and Horace)|Greek|Hebrew|(-|Mandarin|Cantonese|Japanese|Korean|Vietnamese|"
     "Tagalog or other Filipino language|Other East Asian, Southeast Asian, or Pacific Island languages|"
     "Other Asian languages|(-|Native American languages|(-|African languages|(-|Other languages|(-|"
     "IB Language A (non-English)|IB Language B|IB Classical Languages|(-|Spanish for Native Spanish Speakers|"
     "Language for Native Speakers|(-|Sign Language|(-|Foreign Language and Literature - Independent Study|"
     "Foreign Language and Literature - Other"},
    {10013,  // Graphic and Printing Communications
     "Communication Exploration|Graphic Communication Exploration|(-|Printing Careers Exploration|"
     "Graphic Arts/Printing|(-|Commercial Art|(-|Commercial Photography|(-|"
     "Graphic and Printing Communication - Related Subjects|Graphic and Printing Communication - OJT|"
     "Graphic and Printing Communication - Co-op|Graphic and Printing Communication - Other"},
    {10014,  // Health and Safety Education
     "Health Education|Health and Fitness|Community Health|Special Needs Health Education|Safety and First Aid|"
     "Health for Parenting Teens|Health and Life Management|(-|Drivers' Education - Classroom only|"
     "Drivers' Education - Classroom and Laboratory|Health/Drivers' Education|(-|Health Education - Other"},
    {10015,  // Health Care Sciences
     "Health Care Occupations Career Exploration|Health Care Occupations|Allied Health Occupations|Nursing|"
     "Nursing - LPN|Home Health Care|(-|Medical/Clerical Assisting|Medical Office|Medical Lab Technology|"
     "EKG Technology|Emergency Medical Technology|Surgical Technology|Central Service Technology|(-|"
     "Dental Assisting|Dental Laboratory Technology|(-|Vision Care Assisting|(-|"
     "Health Care Sciences - Related Subjects|Health Care Sciences - Independent Study|Health Care Sciences - OJT|"
     "Health Care Sciences - Co-op|Health Care Sciences - Other"},
    {10016,  // Industrial/Technology Education
     "Career Exploration|Employability Skills|Diversified Occupations|Work Experience|OJT - Non-specified Program|"
     "Co-op = Non-specified Program|(-|General Industrial Arts|Materials and Processes|Metal and Wood Technology|"
     "Industrial Safety/First Aid|(-|Production Systems|Manufacturing Systems|Technology Systems|"
     "Emergent Technologies|Research and Development|(-|Appliance Repair|Equipment Maintenance and Repair|(-|"
     "Upholstery|(-|Industrial/Technology Education - Related Subjects|"
     "Industrial/Technology Education - Independent Study|Industrial/Technology Education - OJT|"
     "Industrial/Technology Education - Co-op|Industrial/Technology Education - Other"},
    {10017,  // Life and Physical Sciences
     "Earth Science|Geology|Physical Science|IB Physical Science|(-|Biology = First Year|"
     "Biology - Advanced Studies|Anatomy and Physiology|Biology - Specific Topics|AP Biology|IB Biology|(-|"
     "Chemistry - First Year|Chemistry in the Community|Chemistry - Advanced Studies|Chemistry - Specific Topics|"
     "AP Chemistry|IB Chemistry|(-|Physics - First Year|Principles of Technology|Physics - Advanced Studies|"
     "Physics - Specific Topics|AP Physics B|AP Physics C|IB Physics|(-|Integrated Science|Unified Science|"
     "Applied Biology/Chemistry - CORD|(-|Environmental Science|(-|Astronomy|(-|Marine Science|(-|"
     "Science Technology/Engineering|Origins of Science|(-|Life and Physical Sciences Lab Assistant|"
     "Life and Physical Sciences - Independent Study|Life and Physical Sciences - Other"},
    {10018,  // Marketing
     "Marketing Career Exploration|Marketing - General|Marketing - Fashion|Marketing - Real Estate|"
     "Marketing - Transportation|Marketing - Other Specialization|(-|Warehouse Operations|Retail Marketing|"
     "Cashier/Checker Operations|(-|Principles of Marketing|Principles of Advertising|Principles of Selling|"
     "Marketing Management|(-|Marketing - Independent Study|Marketing - OJT|Marketing - Co-op|Marketing - Other"},
    {10019,  // Mass Communication
     "Journalism|(-|Mass Media - Production|(-|Mass Media - Communication|(-|Photojournalism|(-|"
     "Mass Communication - Independent Study|MassCommunication - Other"},
    {10020,  // Mathematics
     "NCTM Core Math|Interactive Math Project|Integrated Math|Informal Math - Integrated Approach|(-|"
     "Resource Center Math|Basic Math|General Math|Consumer Math - General Math level|Applied Math - General Focus|"
     "Applied Math - Occupational Focus|(-|Pre-Algebra|Principles of Algebra and Geometry|Informal Geometry|"
     "Applied Math - CORD|(-|Algebra I|Algebra I - Part 1|Algebra I - Part 2|Geometry|Pre-Algebra II|(-|Algebra II|"
     "Algebra III|Trigonometry|Algebra III/Trigonometry|Elementary Functions|Analytic Geometry|Math Analysis|"
     "Trigonometry/Analytic Geometry|Trigonometry/Math Analysis|(-|Analytic Geometry/Math Analysis|"
     "IB Mathematical Studies|IB Mathematics|Pre-Calculus|Discrete Mathematics|Calculus|Multivariate Calculus|"
     "Differential Calculus|AP Calculus AB|AP Calculus BC|(-|Probability and Statistics - General Math level|"
     "Probability and Statistics - Algebra I level|Probability and Statistics - Algebra II level|"
     "Business Math - General Math level|Business Math - Algebra I level|Business Math - Algebra II level|"
     "Business Math - Pre-Calculus level|Computer Math - Algebra I level|Computer Math - Algebra II level|(-|"
     "Computer Math - Pre-Calculus level|IB Mathematics and Computing - SL|History of Math - Algebra II level|"
     "Number Theory - Algebra II level|Abstract Algebra - Pre-Calculus level|Linear Algebra - Pre-Calculus level|"
     "Linear Programming - Pre-Calculus level|(-|Mathematics - Independent Study|Mathematics - Other"},
    {10021,  // Military Science
     "Introduction to ROTC|Military ROTC|(-|ROTC Drill|(-|Military Science - Related Subjects|"
     "Military Science - Other"},
    {10022,  // Multi/Interdisciplinary Studies
     "Humanities Survey|Humanities|Issues of Western Humanities|(-|IB Theory of Knowledge|(-|Team-Taught Block|"
     "Thematic Integration|Issues of American Culture|Travel Program|(-|Multi/Interdisciplinary Studies - Other"},
    {10023,  // Physical Education
     "Physical Education|Physical Education/Health|Physical Education/Drivers' Education|(-|Team Sports|"
     "Individual/Dual Sports|Recreation Sports|Fitness/Conditioning Activities|Corps Movement|"
     "Adapted Physical Education|(-|Gymnastics|Weight Training|Swimming|Tennis|Specific Sports Activities|(-|"
     "Physical Education Equivalent|Off-Campus Sports|(-|Lifetime Fitness Education|(-|Sports Physiology|(-|"
     "Physical Education - Other"},
    {10024,  // Precision Metalwork
     "Machining|Particular Topics in Machining|(-|Metalworking|Sheet Metal|Welding|Particular Topics in Welding|(-|"
     "Precision Metalwork - Related Subjects|Precision Metalwork - Independent Study|Precision Metalwork - OJT|"
     "Precision Metalwork - Co-op|Precision Metalwork - Other"},
    {10025,  // Public, Protective, and Social Services
     "Exploration of Public Service Careers|Community Protection|Public Administration|(-|"
     "Criminal Justice Assisting|(-|Fire Fighting|(-|Teacher Assisting|Educational Methodology|(-|"
     "Civil Engineering|(-|Public, Protective, and Social Services - Related Subjects|"
     "Public, Protective, and Social Services - Independent Study|Public, Protective, and Social Services - OJT|"
     "Public, Protective, and Social Services - Co-op|Public, Protective, and Social Services - Other"},
    {10026,  // Religious Education and Theology
     "Religious Foundations|Comparative Religion|Eastern Religions|Western Religions|(-|Scriptures|Bible History|"
     "Christology|(-|Liturgy and Prayer|(-|Ethics and Morality|Justice, Peace, and Faith|Christian Lifestyle|(-|"
     "Ministry|Ministry - Other|(-|Religious Education and Theology - Related Subjects|"
     "Religious Education and Theology - Independent Study|Religious Education and Theology - Other"},
    {10027,  // Social Sciences and History
     "World Geography|Topics in Geography|IB Geography|World History - Overview|World History - Laboratory|"
     "World History and Geography|Modern World History|IB History|Modern European History|(-|AP European History|"
     "Ancient Civilizations|Medieval European History|Ancient and Medieval History|World Area Studies|(-|"
     "U.S. History - Comprehensive|U.S. History - Laboratory|Early U.S. History|Modern U.S. History|"
     "AP U.S. History|State-Specific Studies|U.S. Ethnic/Gender Studies|U.S. History - Other|(-|"
     "U.S. Government - Comprehensive|U.S. Government - Laboratory|Topics in U.S. Government|Political Science|"
     "Comparative Government|International Relations|AP U.S. Government and Politics|"
     "AP Comparative Government and Politics|AP Government|Principles of Democracy|(-|"
     "Government and Politics - Other|Economics|Comparative Economics|AP Microeconomics|AP Macroeconomics|"
     "AP Economics|IB Economics|(-|Contemporary U.S. Issues|Contemporary World Issues|Western Civilization|(-|"
     "Law Studies|Consumer Law|Business Law|Legal System|(-|Social Science|Psychology|Topics in Psychology|"
     "AP Psychology|IB Psychology|Sociology|Topics in Sociology|Anthropology|Topics in Anthropology|"
     "IB Social Anthropology|(-|Philosophy|Topics in Philosophy|Modern Intellectual History|IB Philosophy|"
     "IB Organization Studies|Social Science Research|(-|Social Sciences and History - Independent Study|"
     "Social Sciences and History - Other"},
    {10028,  // Special/Exceptional Education
     "Special Resources|Community Living|Mobility Instruction|Communication Instruction|"
     "Social Development Instruction|Transition|(-|Special/Exceptional Education - Other"},
    {10029,  // Vocational Home Economics
     "Home Economics Career Exploration|(-|Food Service|Food Service and Nutrition|(-|Child Care|Elder Care|(-|"
     "Clothing/Textiles|Home Furnishings Production|(-|Hospitality - General|Hospitality - Food Service emphasis|"
     "Hospitality - Hotel/Motel emphasis|Travel/Tourism|(-|Institutional Maintenance|(-|"
     "Vocational Home Economics - Related Subjects|Vocational Home Economics - OJT|"
     "Vocational Home Economics - Co-op|Vocational Home Economics - Other"},
};
}  // namespace

void Menu_AddBuiltInItems(int menuId, Menu& menu) {
  const auto list = std::ranges::find(builtIn, menuId, &BuiltIn::menuId);
  if (list == std::end(builtIn)) return;
  for (std::string_view rest = list->items;;) {
    const std::size_t end = rest.find('|');
    menu.items.emplace_back(rest.substr(0, end));
    if (end == rest.npos) return;
    rest.remove_prefix(end + 1);
  }
}

void BuildPopupMenus() {
  for (const BuiltIn& list : builtIn) {
    Menu& menu = Popup_Menu(list.menuId);
    menu.items.clear();
    Menu_AddBuiltInItems(list.menuId, menu);
  }
}
