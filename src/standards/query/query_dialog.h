#pragma once
// Window: the commands Benchmarks Query and Standards Query. Their dialog comes back after each report.

void RunBenchmarksQuery();
void RunStandardsQuery();
