#pragma once
// Window: gives the children in a state's file free meals from a day on, and lists who was found and who was not.
#include "foodservice/certification/certification_files.h"

namespace foodservice {
void importCertifications(const CertificationFormat&);
}
