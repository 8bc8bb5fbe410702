#pragma once
// Window: every BST and GRAD result of a range of grades, and the tests that students still lack.

void BasicStandardsGeneralReport();  // the command
