// What the server tells of friends, mail, chat and the guild.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/UnreadChat.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/Take.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "fight/hud/ScreenChatUI.h"
#include "lobby/InteractionLogic.h"
#include "lobby/Invitations.h"
#include "lobby/RoomInfoUI.h"
#include "net/SocketLogic.h"
#include "social/InviteTool.h"
#include "social/chat/ChatUI2.h"
#include "social/voice/BattleVoiceUI.h"
#include "ui/AudioManager.h"
#include "ui/SystemAnnouncementShow.h"
#include "ui/TishiSelectUI.h"

namespace {

// What each push does. Patches replace it by these names.
struct FriendChangeLogic {
  // Sorts a friend push by its tp: three values have a meaning of their own, and a push with
  // another value is taken as a friend record.
  static void FriendChange(const Json& push);
  static void BeInvited(const Json& data);
};
struct MailChangeLogic {
  static void MailChange(const Json& push);
};
struct ChatChangeLogic {
  static void ChatChange(const Json& push);
  static void DoSystemAnnouncement(const Json& push);
};
struct GuildInfoChangeLogic {
  static void GuildInfoChange(const Json& push);
};

// Values of tp in a friend push. A number outside these reaches FriendListChange through the
// switch's default.
enum FriendPush { Invited = 1, InvitationRefused = 2, UnreadMessages = 3 };
constexpr int OverWindows = 200;

// Merges one pushed person into the cached list. Friends and blacklisted people are added or
// updated, and another status takes the person out. Listeners are told even if the list stays as
// it was, as when someone unknown arrives with a status that isn't kept.
void FriendListChange(const Json& push) {
  const RoleFriend person = RoleFriend::FromJson(push);
  // An id of 0 names nobody, so neither the list nor the listeners hear of it.
  if (person.FriendID == 0) return;
  std::vector<RoleFriend>& list = GameCache::GameUserInfo->RoleFriends;
  const auto known = std::ranges::find(list, person.FriendID, &RoleFriend::FriendID);
  const bool kept = person.FStatus() == FriendStatus::好友 || person.FStatus() == FriendStatus::黑名单;
  if (known == list.end()) {
    if (kept) list.push_back(person);
  } else if (kept) {
    // Just the status is taken over; the other fields of the cached entry keep their old values.
    known->Status = person.Status;
  } else {
    // Erasing makes known invalid. The call below uses person, which is a separate object.
    list.erase(known);
  }
  GameDelegateMgr::CallFriendChange(person);
}

void FriendChangeLogic::BeInvited(const Json& data) { Invitations::Come(data); }

void FriendChangeLogic::FriendChange(const Json& push) {
  // Without user info there is no friend list to change, so the push is dropped.
  if (!GameCache::GameUserInfo) return;
  switch (push["tp"].Int()) {
    case UnreadMessages:
      // A red of 1 sets the mark and another value clears it.
      GameCache::isUnReadFriendMsg = push["red"].Int() == 1;
      return GameDelegateMgr::CallFriendMsgChange();
    case InvitationRefused:
      return InviteTool::BerefuseInvite(push);
    case Invited:
      return BeInvited(push);
    default:
      FriendListChange(push);
  }
}

// Merges pushed mail into the cached box by id. The mail field is a string that holds a JSON array
// itself, hence the second parse. If that fails or gives no array, the box, the count and the
// listeners are left alone.
void MailChangeLogic::MailChange(const Json& push) {
  enum Flag { Unread = 0, Read = 1, Removed = 2 };
  const std::optional<Json> list = Json::Parse(push["mail"].String());
  if (!list || !list->IsArray()) return;
  std::vector<Json>& box = GameCache::MaiList;
  // Asked once before the loop, because the first mail added would change the answer. With an
  // empty box, flags 1, 0 and 2 leave the first two mails; asked anew for each mail, a read one
  // after the first would be lost.
  const bool first = box.empty();
  for (const Json& mail : *list) {
    const int flag = mail["flag"].Int();
    const auto known = std::ranges::find(box, mail["id"].Int(), [](const Json& other) { return other["id"].Int(); });
    if (known == box.end()) {
      // A box that already held mail takes in unknown mail just when it is unread.
      if (flag == Unread || (first && flag != Removed)) box.push_back(mail);
    } else if (flag == Removed) {
      box.erase(known);
    } else if (flag == Read) {
      // An unread flag for mail that is already in the box changes nothing, so read mail doesn't
      // turn unread again.
      known->Set("flag", flag);
    }
  }
  // The box may hold only the new ones.
  GameCache::newMailNum = push["unread"].Int(
      static_cast<int>(std::ranges::count_if(box, [](const Json& mail) { return mail["flag"].Int() == Unread; })));
  // Listeners get the pushed list, not the box, and by now both the box and the count are up to
  // date.
  GameDelegateMgr::CallMailChange(*list);
}

// A voice line is told by the presence of vi, whatever its value. The time of showing stays unset
// here; FloatLine fills it in.
ChatInfo ReadLine(const Json& push) {
  return {.sendName = push["nm"].String(),
          .targetName = push["tnm"].String(),
          .content = push["mg"].String(),
          .sendId = push["id"].Int(),
          .type = push["tp"].Int(),
          .grid = push["grid"].Int(),
          .rtp = push["rtp"].Int(),
          .isVoiceType = push.Has("vi"),
          .voiceLength = push["vil"].Int(),
          .voiceUrl = push["url"].String()};
}

// Over the lobby, when the player wants that. In a room only what belongs there.
void FloatLine(ChatInfo& line) {
  if (PrefsService::GetDanMuToggle() != 1 || MapAction::gGammeScenesStat != GammeScenesStat::主城 || line.isVoiceType ||
      line.grid || !LiveForEver::Instance->ScreenChats->Active() ||
      (RoomInfoUI::IsOpen() && line.type != static_cast<int>(ChatType::竞技场)))
    return;
  // Written through the reference, so the time goes into the chat history with the line.
  line.lastShowTime = Time::Now();
  ScreenChatUI::Show(Plain(line.content));
}

// The numbers in brackets stand in for fields that the push leaves out.
void ChatChangeLogic::DoSystemAnnouncement(const Json& push) {
  Debuger::Log("Anounce:{}", push["mg"].String());
  SystemAnnouncementShow::Add({.AType = push["type"].Int(SystemAnnouncement::Counted),
                               .APlayTime = push["num"].Int(5),
                               .AFinalDate = push["endtime"].String(),
                               .AInterval = push["interval"].Int(2),
                               .AContent = push["mg"].String()});
  SystemAnnouncementShow::Show();
}

// Cases that break reach the chat listeners at the end; those that return don't. So a blocked
// sender's ordinary line is neither stored nor announced, while announcements are shown without
// asking for the block.
void ChatChangeLogic::ChatChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  const bool isBlocked = GameCache::GameUserInfo->IsBlocked(push["id"].Int());
  if (push.Has("voice") && MapAction::gGammeScenesStat == GammeScenesStat::战斗)
    FightingUIVoiceChatOp::PlayerVoive(push);
  switch (static_cast<ChatType>(push["tp"].Int())) {
    case ChatType::交互动作:
      return InteractionLogic::DoInteraction(push);
    case ChatType::滚动公告:
      DoSystemAnnouncement(push);
      break;
    case ChatType::弹出公告:
      TishiSelectUI::ShowOK(push["mg"].String(), {}, "确定", OverWindows);
      break;
    case ChatType::战斗语音:
      if (push.Has("url") && !isBlocked) BattleVoiceUI::Hear(push);
      return;  // a line was heard above
    default: {
      if (isBlocked) return;
      ChatInfo line = ReadLine(push);
      // The sound and the unread mark are for private lines from someone else while the private
      // chat isn't being read.
      if (line.type == static_cast<int>(ChatType::私聊) && line.sendId != Role::OwnId() && !ChatUI2::ReadsPrivate()) {
        UnreadChat::waits = true;
        AudioManager::PlayAudio(AudioName::加入玩家);
      }
      // Must come before AddChat, which is given the line by move.
      FloatLine(line);
      GameCache::GameUserInfo->AddChat(std::move(line));
    }
  }
  GameDelegateMgr::CallChatChange(push);
}

void GuildInfoChangeLogic::GuildInfoChange(const Json& push) {
  GameCache::MyGuild->RefreshData(push);
  // An id below 1 means no guild. Resetting the whole object keeps the name and members of a
  // former guild from lingering.
  if (GameCache::MyGuild->ID < 1) *GameCache::MyGuild = {};
  GameDelegateMgr::CallGuildInfoChange();
}

// Nothing else uses these objects: constructing them hands each handler over under its push
// number.
const SocketLogic::OnPush friends(54, FriendChangeLogic::FriendChange, "好友信息变化"),
    mail(18, MailChangeLogic::MailChange), chat(24, ChatChangeLogic::ChatChange),
    guild(63, GuildInfoChangeLogic::GuildInfoChange, "战队信息变化");

}  // namespace
