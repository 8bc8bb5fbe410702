#pragma once
// Window: the Standards and Benchmarks Catalog: all definitions of the year, printed or as a text file.

void SBCatalogCommand();
