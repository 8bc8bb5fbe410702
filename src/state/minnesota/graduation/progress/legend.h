#pragma once
// The meanings of the codes, shown below a student's high standards on paper and in the web page.

namespace graduation::legend {
inline constexpr const char* PassedPackage = "PAS=Passed an Adjusted Content Standard Performance Package";
inline constexpr const char* PackageNote =
    "(Only GSY 2002 & 2003 and Content Standards completed during the 1999-2000 school year)";
inline constexpr const char* AsteriskNote =
    "*Only applies to Content Standards completed before the 2000-2001 school year";
}  // namespace graduation::legend
