#pragma once
// Iowa's directory of public school districts and their buildings. The district supplies it as IowaDirectory.csv next
// to District.ini, in UTF-8: a line for each building with district code, district name, building code and building
// name, separated by commas. Outside Iowa and without the file it is empty. Codes that it lacks have an empty name.
#include <string>

std::string IowaDirectory_DistrictName(int state, int district);
std::string IowaDirectory_BuildingName(int state, int district, int building);
