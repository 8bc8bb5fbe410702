#include "platform/alias_file.h"

namespace {
// The file is three tables of 60 slots each: a byte that tells whether the slot is in use, the record, the name.
constexpr std::size_t slots = 60, recordSize = 264, nameSize = 256;
constexpr std::size_t records = slots, names = records + slots * recordSize, fileSize = names + slots * nameSize;
constexpr std::size_t tagSize = 4, longestPath = recordSize - tagSize - 1;
constexpr std::uint32_t tag = 0x616C6973;

std::optional<std::size_t> slotOf(int id) {
  constexpr std::pair<int, int> groups[] = {{1200, 0}, {1100, 20}, {1000, 40}};  // first number, first slot
  for (const auto& [first, slot] : groups)
    if (id >= first && id < first + 20) return static_cast<std::size_t>(slot + id - first);
  return {};
}

std::optional<std::size_t> slotInUse(const ByteImage& image, int id) {
  const auto slot = slotOf(id);
  return slot && image.u(*slot, 1) == 1 ? slot : std::nullopt;
}

OSErrorCode read(const fs::path& path, ByteImage& image) {
  std::string bytes;
  const OSErrorCode code = File_ReadAll(path, bytes);
  if (code != noErr && code != notFound) return code;
  const std::size_t size = bytes.size();
  bytes.resize(fileSize);
  for (std::size_t slot = 0; slot < slots; ++slot)  // a file may end before the records of slots in use
    if (records + (slot + 1) * recordSize > size) bytes[slot] = 0;
  image = ByteImage(std::move(bytes));
  return noErr;
}
}  // namespace

OSErrorCode AliasFile::open(const fs::path& path) {
  const OSErrorCode code = read(path, image_);
  path_ = code == noErr ? path : fs::path();
  return code;
}

std::optional<fs::path> AliasFile::folder(int id) const {
  const auto slot = slotInUse(image_, id);
  if (!slot) return {};
  const fs::path folder = image_.text(records + *slot * recordSize + tagSize, longestPath);
  return folder.has_filename() ? folder : folder.parent_path();
}

std::string AliasFile::name(int id) const {
  const auto slot = slotInUse(image_, id);
  return slot ? image_.pstr(names + *slot * nameSize, nameSize - 1) : std::string();
}

// Reads the file again first: another copy of the program may have changed it.
template <class Edit>
OSErrorCode AliasFile::change(const Edit& edit) {
  if (!isOpen()) return notFound;
  ByteImage changed;
  OSErrorCode code = read(path_, changed);
  if (code != noErr) return code;
  edit(changed);
  code = File_Replace(path_, changed.bytes());
  if (code == noErr) image_ = std::move(changed);
  return code;
}

OSErrorCode AliasFile::set(int id, const fs::path& folder, std::string_view name) {
  const auto slot = slotOf(id);
  const std::string path = (folder / "").native();  // a folder ends in its separator
  if (!slot || path.size() > longestPath) return resourceNotAdded;
  return change([&](ByteImage& image) {
    image.set(*slot, 1, 1);
    image.set(records + *slot * recordSize, tagSize, tag);
    image.setText(records + *slot * recordSize + tagSize, longestPath + 1, path);
    image.setPstr(names + *slot * nameSize, nameSize - 1, name);
  });
}

OSErrorCode AliasFile::remove(int id) {
  if (!slotOf(id)) return resourceNotFound;
  if (!slotInUse(image_, id)) return noErr;
  return change([&](ByteImage& image) { image.set(*slotOf(id), 1, 0); });
}
