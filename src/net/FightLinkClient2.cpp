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
  BaseFightLinkClient::Close();
  for (const Asked& waiting : std::exchange(asked, {}))
    if (waiting.answer) waiting.answer(nullptr);
}

void FightLinkClient2::Ask(const std::string& command, const std::string& source, GameObject::Ptr request,
                           Answer answer) {
  if (!IsOpen()) return answer ? answer(nullptr) : void();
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

void FightLinkClient2::Respond(const std::string& command, const GameObject::Ptr& response) {
  const auto found = std::ranges::find_if(asked, [&](const Asked& one) {
    return one.command == command && (one.source.empty() || response->GetText(Keys::SOURCE_KEY) == one.source);
  });
  if (found == asked.end()) return told(command, response);
  const std::string& why = response->GetText(Keys::DESC_KEY);
  const bool closed = why == SystemParameter::SYSTEM_MAINTAIN, silent = why == "common_1" || why == "common_2";
  if (silent)
    Debuger::LogError("{} {}", command, why);
  else if (!why.empty())
    Msg::ShowMsgErr(closed ? "服务器正在维护..." : why);
  refusal = closed ? "服务器正在维护" : silent ? "" : why;
  End(found->number,
      response->Has(Keys::DATA_KEY) && !closed && !silent ? response->GetObject(Keys::DATA_KEY) : nullptr);
}

void FightLinkClient2::End(int number, const GameObject::Ptr& data) {
  const auto found = std::ranges::find(asked, number, &Asked::number);
  if (found == asked.end()) return;
  const Answer answer = std::move(found->answer);
  asked.erase(found);
  if (answer) answer(data);
}
