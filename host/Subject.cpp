/*
 * Answer objects enter their handlers in one table, by command and operation text, and For looks
 * requests up there, the exact operation before the command's general answer.
 */
#include "host/Subject.h"

#include <map>
#include <stdexcept>

namespace host {

namespace {
constexpr int ByName = 70;
constexpr const char* Any = "";

auto& Answers() {
  // Made at first use, so it is there for whichever file's Answer is constructed first.
  static std::map<std::pair<int, std::string>, Answer::Call> answers;
  return answers;
}

void Add(int command, std::string tp, Answer::Call call) {
  // emplace leaves an existing entry alone and says so.
  if (!Answers().emplace(std::pair(command, std::move(tp)), call).second)
    throw std::logic_error("two answers to one request");
}
}  // namespace

Answer::Answer(int command, Call call) { Add(command, Any, call); }
Answer::Answer(int command, int tp, Call call) { Add(command, std::to_string(tp), call); }
Answer::Answer(std::string_view name, Call call) { Add(ByName, std::string(name), call); }

Answer::Call Answer::For(int command, const std::string& tp) {
  for (const std::string& key : {tp, std::string(Any)})
    if (const auto found = Answers().find({command, key}); found != Answers().end()) return found->second;
  return nullptr;
}

}  // namespace host
