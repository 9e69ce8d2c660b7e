#include "net/PhoneSide.h"

#include "core/Debuger.h"

std::string PhoneSide::Call(const std::string& type, const std::string& method,
                            const std::vector<std::string>& arguments) {
  Debuger::Log("PhoneSide: {}.{}", type, method);  // the rest may hold keys
  return answer ? answer(type, method, arguments) : std::string();
}
