/*
 * Keeps one line of messages and plays its front, loading each sound only when its turn comes.
 * Play adds to the end, and UpdateListItemOfVoice loads and plays the front, removes it when it
 * ends and calls itself for the next. Callbacks carry the message's address and compare it with
 * the front, because Stop may have emptied the line in between.
 */
#include "social/voice/VoiceQueue.h"

#include "core/ChatCache.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "social/VoiceChatBridge.h"
#include "social/chat/ChatUI2.h"
#include "ui/UIAnimators.h"

namespace {

std::deque<ChatInfo>& Turns() { return ChatCache::WillVoiceChatList; }  // the first one plays, or is on its way
std::map<std::string, Ref<UIAnimator4>> chatItemDic;                    // waves of messages, by address
bool isHeldBack = false;                                                // the first one

bool IsTurnOf(const std::string& url) { return !Turns().empty() && Turns().front().voiceUrl == url; }

// The entry is dropped once the message ends, so the map holds only waves of messages that still
// wait or play.
void Move(const std::string& url, bool plays) {
  if (const Ref<UIAnimator4> waves = chatItemDic[url]) plays ? waves->Play() : waves->Stop();
  if (!plays) chatItemDic.erase(url);
}

}  // namespace

void VoiceQueue::Play(const ChatInfo& line, Ref<UIAnimator4> waves) {
  constexpr size_t Most = 20;  // ten minutes
  // The same address is refused even while it is playing, and so is a twenty-first message.
  if (Turns().size() >= Most || std::ranges::find(Turns(), line.voiceUrl, &ChatInfo::voiceUrl) != Turns().end()) return;
  chatItemDic[line.voiceUrl] = waves;
  Turns().push_back(line);
  // Only the first one starts the playing; the others are reached when the one before them ends.
  if (Turns().size() == 1) UpdateListItemOfVoice();
}

bool VoiceQueue::isPlayerVoiceOver() { return Turns().empty() || isHeldBack; }

void VoiceQueue::UpdateListItemOfVoice() {
  while (!Turns().empty() && GameCache::GameUserInfo->IsBlocked(Turns().front().sendId)) Turns().pop_front();
  // A front whose channel is not heard now stays in place and holds up everything behind it until
  // GoOn tries again.
  isHeldBack = !Turns().empty() && !ChatUI2::Hears(static_cast<ChatType>(Turns().front().type));
  if (isPlayerVoiceOver()) return;
  const std::string url = Turns().front().voiceUrl;
  VoiceChatBridge::LoadVoiceFromNet(url, [url](const std::shared_ptr<Sound>& voice) {
    if (!IsTurnOf(url)) return;  // all was stopped meanwhile
    Move(url, true);
    VoiceChatBridge::PlayeVoice(voice, [url] {
      Move(url, false);
      // After a Stop the front may be another message or none, and that one must not be removed.
      if (!IsTurnOf(url)) return;
      Turns().pop_front();
      UpdateListItemOfVoice();
    });
  });
}

void VoiceQueue::GoOn() {
  if (isHeldBack) UpdateListItemOfVoice();
}

void VoiceQueue::Stop() {
  VoiceChatBridge::StopPlayeVoice();
  // The map is emptied in the same step, so no old waves are left for a later message.
  for (const auto& [url, waves] : std::exchange(chatItemDic, {}))
    if (waves) waves->Stop();
  Turns().clear();
  isHeldBack = false;
}

int VoiceQueue::Speaker() { return isPlayerVoiceOver() ? 0 : Turns().front().sendId; }

// What the others of a room or team say is heard as it comes, while the player wants that.
static bool IsOfTeam(const ChatInfo& line) {
  const auto type = static_cast<ChatType>(line.type);
  return type == ChatType::房间 || type == ChatType::队伍 || type == ChatType::匹配队伍;
}
static const Scope always;
// Runs while the program starts and subscribes for its whole life. The scope has to stay declared
// above, since statics of one file are set up in order.
static const bool listens = [] {
  ChatCache::ChatAdded.Add(always, [](const ChatInfo& line) {
    if (line.isVoiceType && ChatCache::isAutoPlayerInChatUI && IsOfTeam(line) && line.sendId != Role::OwnId())
      VoiceQueue::Play(line);
  });
  return true;
}();
