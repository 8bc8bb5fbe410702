#pragma once
// What the codes in a health history stand for. Unknown codes have no text.
#include <string>

constexpr int OtherHealthCategory = 255;

std::string GetHealthConditionCategoryText(int code);
std::string GetHealthConditionText(int code);  // its category times 100, plus its position there from 1
std::string GetHealthMedicineCategoryText(int code);
std::string GetHealthExemptionText(int code);
