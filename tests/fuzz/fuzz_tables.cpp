// Tables of the data bundle. The first byte says which one the text is.
#include "data/DataTables.h"
#include "tests/fuzz/Client.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  StartClient();
  if (size < 1) return 0;
  static const auto tables = DataTables::All();
  const std::string_view wanted = tables[data[0] % tables.size()].first;
  DataTables::Check([&](std::string_view name) {
    return name.starts_with(wanted) ? std::optional(std::string(TextOf(data + 1, size - 1))) : std::nullopt;
  });
  return 0;
}
