/*
 * Queues invitations and puts them to the player one by one. Come refuses those that can't be
 * followed or find the queue full, and starts AskAll when none is running; AskAll then works
 * through the queue, with CanCome checked again just before each question. An accepted one goes to
 * the function of its Kind, a declined one to Refuse. An entry stays in front while it is asked
 * about, so it still counts as a duplicate and towards the limit.
 */
#include "lobby/Invitations.h"

#include <deque>

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/routine.h"
#include "engine/ui/widgets.h"
#include "lobby/ZhuChengUI.h"
#include "lobby/ZhuchengController.h"
#include "social/InviteTool.h"
#include "ui/AudioManager.h"
#include "ui/NewGuiderUI.h"
#include "ui/TishiSelectUI.h"

namespace {

struct Kind {
  RoomMatchType type;
  const char* text;
  void (*accept)(const Json& invitation);
};
constexpr Kind Kinds[] = {
    {RoomMatchType::None, "在广场上等您，去见面吗？",
     [](const Json& invitation) {
       const Json& place = invitation["remotePoint"];
       ZhuchengController::MeetAt({place[0].Float(), place[1].Float(), place[2].Float()});
     }},
    {RoomMatchType::自定义, "邀请您参加自定义战斗", InviteTool::BeInvitedToCustomFight},
    {RoomMatchType::匹配赛, "邀请您参加匹配赛", InviteTool::BeInvitedToPiPeiSai},
    {RoomMatchType::战阶赛, "邀请您参加战阶赛", InviteTool::BeInvitedToZhanjieSai},
    {RoomMatchType::大逃杀, "邀请您进入超级大乱斗", InviteTool::BeInvitedToDTS},
    {RoomMatchType::大乱斗, "邀请您参加大乱斗", InviteTool::BeInvitedToDaLuanDou},
    {RoomMatchType::随机模式, "邀请您参加随机模式", InviteTool::BeInvitedToPiPeiSai},
};

std::deque<Json> waiting;
Running asking;

// Null for a roomType that isn't in the table; CanCome turns those down, which is why Ask may
// dereference the result.
const Kind* KindOf(const Json& invitation) {
  const auto found = std::ranges::find(Kinds, static_cast<RoomMatchType>(invitation["roomType"].Int()), &Kind::type);
  return found == std::end(Kinds) ? nullptr : found;
}

int Inviter(const Json& invitation) { return invitation["inviteid"].Int(); }

void Refuse(const Json& invitation) { InviteTool::GetRefuseInviteMsg(Inviter(invitation)); }

// Nobody is called away from a room, a team, a fight or a lesson.
bool CanCome(const Json& invitation) {
  const Kind* const kind = KindOf(invitation);
  if (!kind || !GameCache::GameUserInfo || GameCache::GameUserInfo->IsBlocked(Inviter(invitation))) return false;
  if (GameCache::TeamInfos->Tid != 0 || GameCache::RoomInfo->grid != 0) return false;
  if (MapAction::gGammeScenesStat == GammeScenesStat::战斗 || NewGuiderUI::IsOpen()) return false;
  // Rank battles also need their function to be open, by FunctionOpenData and by PrefsService;
  // other kinds pass here.
  return kind->type != RoomMatchType::战阶赛 || (FunctionOpenData::IsEnoughToOpenFun(FunctionType::战阶) &&
                                                 PrefsService::GetGuiderFuncOpen(FunctionType::战阶));
}

// Beginners' way into a fight; not while something else is asked.
void ShowFinger(bool shown) {
  constexpr int Beginner = 10;  // level
  if (ZhuChengUI::Instance)
    ZhuChengUI::Instance->View->mJJCFinger->SetActive(shown && GameCache::GameUserInfo->roleInfo->level <= Beginner);
}

void Ask(const Json& invitation) {
  constexpr int OverWindows = 200;
  const Kind& kind = *KindOf(invitation);
  ShowFinger(false);
  AudioManager::PlayAudio(AudioName::加入玩家);
  TishiSelectUI::Show(
      Format("你的好友:<color=#ff803b>{}</color>{}", Plain(invitation["userName"].String()), kind.text),
      [&kind, invitation] { kind.accept(invitation); },
      [invitation] {
        Debuger::Log("取消");
        Refuse(invitation);
        ShowFinger(true);
      },
      "确定", "取消", OverWindows);
}

// A press that was meant for another question must not accept an invitation.
Routine AskAll() {
  constexpr double Patience = 30, LongestOpening = 5;  // seconds
  while (!waiting.empty()) {
    const double end = Time::Now() + Patience;
    // Waits up to 30 seconds for an open question to close, and stops earlier if the player can no
    // longer come. The conditions are tested again below, because the wait can end for any of
    // three reasons.
    co_await Until([end] { return !TishiSelectUI::Instance || !CanCome(waiting.front()) || Time::Now() > end; });
    const Json invitation = waiting.front();
    if (!TishiSelectUI::Instance && CanCome(invitation)) {
      Ask(invitation);
      const double opened = Time::Now() + LongestOpening;
      // The window may take a moment to appear. Without this wait the next one would find no
      // window and take the question for answered; after 5 seconds it goes on regardless.
      co_await Until([opened] { return TishiSelectUI::Instance || Time::Now() > opened; });
      co_await Until([] { return !TishiSelectUI::Instance; });
    } else {
      Refuse(invitation);
    }
    waiting.pop_front();
  }
}

}  // namespace

// Who asks again meanwhile is asked about once.
void Invitations::Come(const Json& invitation) {
  constexpr size_t Most = 4;
  // A second one is dropped without a refusal, since the first still gets its answer.
  if (std::ranges::find(waiting, Inviter(invitation), Inviter) != waiting.end()) return;
  // With four in the queue, counting the one being asked, a fifth is refused.
  if (!CanCome(invitation) || waiting.size() == Most) return Refuse(invitation);
  waiting.push_back(invitation);
  if (asking.Done()) asking = StartRoutine(*LiveForEver::Instance, AskAll());
}
