// What the team's window adds to its members in the scene: their figures come and go with them, names float over their
// heads, and gestures wait in a bar.
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/MatchRoomJHItem.h"
#include "lobby/team/BeizhanWeaponRack.h"
#include "lobby/team/MatchRoomUI.h"
#include "lobby/walk/MatchRoomPlayer.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/MenuViews.h"
#include "ui/Tabs.h"
#include "ui/UIWarpContent.h"

// First removes the figures and names of those who left, then dresses or makes a figure for each
// member and sets the racks.
void MatchRoomUI::RefreshPlayerModel() {
  TeamInfo& team = *GameCache::TeamInfos;
  // Goes over a copy, because the loop erases from the map itself.
  for (const auto& [role, avatar] : std::map(MatchRoomPlayer::RoomPlayerDic))
    if (!team.Find(role)) {
      if (avatar) avatar->Object().Destroy();
      MatchRoomPlayer::RoomPlayerDic.erase(role);
      // The key stays with null in it, so a member who comes back gets a new plate.
      if (const Ref<SceneObject> name = std::exchange(NameObjList[role], nullptr)) name->Destroy();
    }
  // Battle royale hands out its own weapons.
  const bool hasRacks =
      team.teammode != static_cast<int>(FightStyle::大逃杀) && GameCache::CurSelectedFightStyle != FightStyle::大逃杀;
  std::vector<int> hasLoc;
  for (const TeamItemData& member : team.UserList) {
    Ref<MatchRoomPlayer> avatar = MatchRoomPlayer::Of(member.Gid);
    if (avatar)
      avatar->Dress(member);
    else
      avatar = MatchRoomPlayer::Make(member);
    ShowName(member, *avatar);
    // Loc counts from 1 and the racks from 0: Loc 3 is rack 2.
    hasLoc.push_back(member.Loc - 1);
    if (!BeizhanWeaponRack::Instance) continue;
    BeizhanWeaponRack::Instance->Hold(hasLoc.back(), member.WeaponId);
    // HideAllWeapoonRack passes over taken seats, so in battle royale their racks have to be
    // switched off here.
    BeizhanWeaponRack::Instance->ActiveWeapoonRack(hasLoc.back(), hasRacks);
  }
  BeizhanWeaponRack::HideAllWeapoonRack(hasLoc);
}

void MatchRoomUI::ShowName(const TeamItemData& member, const MatchRoomPlayer& avatar) {
  const auto fill = [](SceneObject& plate, const std::string& name, int title) {
    plate.Get<FightNameMono>()->Fill(name, title);
    plate.Get<FightNameMono>()->fSignImg->Hide();
  };
  // The lookup adds a null entry for a new member, and the plate is then loaded below.
  if (const Ref<SceneObject>& known = NameObjList[member.Gid])
    return fill(*known, member.baseinfo.name, member.TitleID);
  // The plate may arrive after the team's list has changed, so id, name and title are copied
  // rather than read from the member later.
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *this, "fightname",
      [=, this, role = member.Gid, name = member.baseinfo.name, title = member.TitleID,
       head = avatar.NamePoint](const std::shared_ptr<SceneObject>& source) {
        Ref<SceneObject>& plate = NameObjList[role];
        if (!head) return;  // gone meanwhile
        // Two updates during one load give two callbacks; the second finds the plate of the first
        // and only fills it again.
        if (!plate) plate = SceneObject::Copy(*source, View->Names);
        fill(*plate, name, title);
        plate->GetOrAdd<UIWrapper>()->FollowTarget(head);
      });
}

// Whoever is far from the player has a smaller one.
void MatchRoomUI::OnLateFrame() {
  constexpr float Shrinks = 0.004f;  // with each unit
  // The player's own plate keeps scale 1, and one 50 units away gets 1 - 0.004 * 50 = 0.8. Without
  // his own figure there is nothing to measure from, and the scales stay.
  const Ref<MatchRoomPlayer> own = MatchRoomPlayer::Of(Role::OwnId());
  for (const auto& [role, plate] : NameObjList)
    if (const Ref<MatchRoomPlayer> avatar = MatchRoomPlayer::Of(role); own && avatar && plate)
      plate->SetLocalScale(1 - Shrinks * glm::distance(avatar->Position(), own->Position()));
}

// Gestures

void MatchRoomUI::GetJHItems() {
  View->JHWarpContent->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    node->Get<MatchRoomJHItem>()->Show(*gestures[static_cast<size_t>(index)]);
  });
  // A change of items builds the open tab again, since the gestures are taken from them.
  GameDelegateMgr::RegItemChange(*this, [this](const std::vector<RoleItem>&) { ShowTab(IsSingleTab); });
  View->mGestures->Open([this](int tab) { ShowTab(tab == 0); });
}

void MatchRoomUI::ShowTab(bool single) {
  IsSingleTab = single;
  // The list has to be replaced before Init gets its size, because the row callback indexes it
  // without a check.
  gestures = MatchRoomJHItem::All(single ? TbItemSubType2::单人交互 : TbItemSubType2::多人交互);
  View->JHWarpContent->ScrollTo(0);
  View->JHWarpContent->Init(static_cast<int>(gestures.size()));
}
