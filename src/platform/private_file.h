#pragma once
#include "platform/files.h"

// As File_Replace, for a file that holds passwords: only its owner can read it, also while it is being written.
OSErrorCode File_ReplacePrivate(const fs::path&, std::string_view bytes);
