#pragma once
// Window: Combine Output Files: the MARSS, STAR or Carl Perkins files of several buildings become one.

void CombineOutputFiles();
