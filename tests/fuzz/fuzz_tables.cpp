// Tables of the data bundle. The first line names the one that follows.
#include "data/DataTables.h"
#include "tests/fuzz/Client.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  StartClient();
  const std::string_view text = TextOf(data, size);
  const size_t end = text.find('\n');
  if (end == 0 || end == text.npos) return 0;
  const std::string_view wanted = text.substr(0, end);
  DataTables::Check([&](std::string_view name) {
    return name.starts_with(wanted) ? std::optional(std::string(text.substr(end + 1))) : std::nullopt;
  });
  return 0;
}
