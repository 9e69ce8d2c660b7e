/*
 * Opens a banner with a skill's name and the head of the fighter who uses it, and has it destroyed
 * after two seconds. The name is copied when the banner is asked for, while the fighter is looked
 * up through a Ref and tested when the callback runs.
 */
#include "fight/hud/DazhaoWarn.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/RTTManager.h"

void DazhaoWarn::Show(const Skill& skill, PlayerControllerManager& pcm) {
  Open("dazhaowarn",
       [name = skill.Name, fighter = Ref(&pcm)](DazhaoWarn& banner) {
         constexpr float Life = 2;
         banner.Object().Destroy(Life);
         UIWrapper& window = *banner.Window();
         window["BG/Text"]->SetText(name);
         if (!fighter) return;
         const PlayerInfo& info = *fighter->PlayerInfo;
         if (info.IsMain()) window["BG"]->SetImageColor(info.SelfTrueColor());
         const Ref<RoomUserInfo> owner = GameCache::RoomInfo->GetRoomOwnerInfo(RoomInfo::InLobby).get();
         // A fighter without a room entry of his own gets the room owner's head. With neither, the
         // head is left alone.
         const Ref<RoomUserInfo> seat = info.ORoomUserInfo ? info.ORoomUserInfo : owner;
         if (seat) RTTManager::ShowHead(window["BG/Head"], CharacterLook::Of(*seat).In(info.SelfTrueColor()));
       },
       {.fill = false});
}
