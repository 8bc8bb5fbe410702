#pragma once
// A file of progress reports as a teacher's grade book writes it.
#include <string>
#include <vector>

#include "platform/dates.h"
#include "platform/files.h"

struct ProgressBody {
  int recordNumber;
  std::string firstLine, text;
};

inline std::string ProgressFile_Bytes(Seconds1904 date, const std::vector<std::string>& comments,
                                      const std::vector<ProgressBody>& bodies) {
  std::string bytes;
  ByteImage trailer(std::string(8628, '\0'), true);
  trailer.set(0, 4, static_cast<std::uint32_t>(date));
  for (std::size_t n = 0; n < comments.size(); ++n) trailer.setText(4 + 41 * n, 40, comments[n]);
  for (std::size_t n = 0; n < bodies.size(); ++n) {
    trailer.set(2628 + 2 * n, 2, static_cast<std::uint32_t>(bodies[n].recordNumber));
    trailer.set(4628 + 4 * n, 4, static_cast<std::uint32_t>(bytes.size()));
    bytes += bodies[n].firstLine + "\r" + bodies[n].text + "\n";
  }
  return bytes + trailer.bytes();
}
