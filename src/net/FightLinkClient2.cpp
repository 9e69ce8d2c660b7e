/*
 * Matches answers to questions over one connection. Ask puts a question into asked and starts its
 * time limit; Respond takes out those that an answer fits and passes anything else to told. Close
 * answers whatever is still waiting with nothing, so a caller isn't left hanging.
 */
#include "net/FightLinkClient2.h"

#include "core/Debuger.h"
#include "data/SystemParameter.h"
#include "engine/scene/routine.h"
#include "net/FightLinkKeys.h"
#include "ui/Msg.h"

namespace {
using Keys = FightLinkEventKeys;
constexpr double AnswerTime = 8;  // seconds
}  // namespace

FightLinkClient2::FightLinkClient2(std::string_view server) {
  Instance = this;
  link.response.Add(
      *this, [this](const std::string& command, const GameObject::Ptr& response) { Respond(command, response); });
  ConnectToFightLinkServer(server);
}

void FightLinkClient2::Close() {
  // The base closes first: an answer that asks again then gets nothing at once instead of joining
  // a dead queue. The list is emptied before the calls, so a nested Close can't answer anyone
  // twice.
  BaseFightLinkClient::Close();
  for (const Asked& waiting : std::exchange(asked, {}))
    if (waiting.answer) waiting.answer(nullptr);
}

void FightLinkClient2::Ask(const std::string& command, const std::string& source, GameObject::Ptr request,
                           Answer answer) {
  if (!IsOpen()) return answer ? answer(nullptr) : void();
  // Tells equal questions apart for the time limit. One unanswered question closes the whole
  // connection, and with it the others that wait.
  const int number = ++lastNumber;
  asked.push_back({command, source, number, std::move(answer)});
  if (!source.empty()) request->Put(Keys::SOURCE_KEY, source);
  request->Put(Keys::CHECK_KEY, std::string());
  link.Request(command, std::move(request));
  // Who doesn't answer is gone.
  After(*this, AnswerTime, [this, number] {
    if (std::ranges::count(asked, number, &Asked::number)) Close();
  });
}

void FightLinkClient2::Send(const std::string& command, GameObject::Ptr message, bool isUdp) {
  link.Request(command, std::move(message), isUdp);
}

// Whoever asks the same again before he is answered hears it together with his first question.
void FightLinkClient2::Respond(const std::string& command, const GameObject::Ptr& response) {
  // Those still waiting move to the front in their old order. An entry with a source needs the
  // same source in the answer; one without fits by command alone.
  const auto rest = std::ranges::stable_partition(asked, [&](const Asked& one) {
    return one.command != command || (!one.source.empty() && response->GetText(Keys::SOURCE_KEY) != one.source);
  });
  // Taken out of the list before any answer runs, as an answer may call Ask and change it.
  const std::vector<Asked> answered(rest.begin(), rest.end());
  asked.erase(rest.begin(), rest.end());
  if (answered.empty()) return told(command, response);
  const std::string& why = response->GetText(Keys::DESC_KEY);
  const bool closed = why == SystemParameter::SYSTEM_MAINTAIN, silent = why == "common_1" || why == "common_2";
  if (!why.empty() && !closed) Debuger::LogError("{}    {}      {}", command, answered[0].source, why);
  if (!why.empty() && !silent) Msg::ShowMsgErr(closed ? "服务器正在维护..." : why);
  // Set before the answers run, so they can read Refusal(). Maintenance and the two silent reasons
  // withhold the data; with another reason, data that came along is still handed over.
  refusal = closed ? "服务器正在维护" : silent ? "" : why;
  const GameObject::Ptr data =
      response->Has(Keys::DATA_KEY) && !closed && !silent ? response->GetObject(Keys::DATA_KEY) : nullptr;
  for (const Asked& one : answered)
    if (one.answer) one.answer(data);
}
