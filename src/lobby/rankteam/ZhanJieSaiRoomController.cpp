/*
 * Sets up the stage for rank battles: the team's figures, a dancing presenter, the camera and the
 * first window. OnStarted() chooses that window: the ready room for a player who comes with a
 * team, the older RankModelSelectUI during the guide, otherwise StepModelSelectUI. Each of them
 * ends the loading screen through its callback. Changes of equipment or team draw the figures
 * anew, and the ready room calls SetViewPos() to bring camera and player into place.
 */
#include "lobby/rankteam/ZhanJieSaiRoomController.h"

#include "core/Reply.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/anim/animator.h"
#include "engine/base/json.h"
#include "engine/scene/tween.h"
#include "figures/HairController.h"
#include "lobby/ZhuchengController2D.h"
#include "lobby/rankteam/RankModelSelectUI.h"
#include "lobby/rankteam/RankRoomReadyUI.h"
#include "lobby/team/MatchRoomController.h"
#include "net/FightLinkUtil.h"
#include "ui/AudioManager.h"
#include "ui/Loading.h"
#include "ui/NewGuiderUI.h"

static const RegisterComponent<ZhanJieSaiRoomController> registered;

void ZhanJieSaiRoomController::OnStarted() {
  AudioManager::ChangeMusic(AudioName::房间);
  GameDelegateMgr::RegEquipChange(*this, [this] { ShowTeam(); });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { ShowTeam(); });
  GameDelegateMgr::RegCommonActivityChange(*this, MatchRoomController::CommonActivityChangeCallBack);
  // Comes before the windows, because the ready room's OnEnabled() calls SetViewPos(), which needs
  // the SelfPlayerObj that is set here.
  ShowTeam();
  ShowPresenter();
  // He comes back from a fight with his team, or was asked into one.
  if (std::exchange(GameCache::isJoinRank, false) && GameCache::TeamInfos->Tid > 0)
    RankRoomReadyUI::Show(Loading::Finish);
  else if (NewGuiderUI::IsOpen())  // the finger led him here
    FightLinkUtil::Send("LeaveRankTeam", Json::Of({{"gid", Role::OwnId()}}),
                        {*this, [](const Reply&) { RankModelSelectUI::Show(Loading::Finish); }});
  else
    StepModelSelectUI::Show([] {
      Loading::Finish();
      ZhuchengController2D::AchieveChangeCallBack();
    });
}

void ZhanJieSaiRoomController::ShowTeam() {
  // The player himself is put in first and skipped in the team's list, so he has place 0 whatever
  // his position in the team.
  std::vector<MemberFigures::Member> members{{Role::OwnId(), CharacterLook::Own()}};
  for (const TeamItemData& member : GameCache::TeamInfos->UserList)
    if (member.Gid != Role::OwnId()) members.push_back({member.Gid, CharacterLook::Of(member.baseinfo, member)});
  // Members beyond the places on the stage get no figure; without this, PosList would be read past
  // its end.
  if (members.size() > PosList.size()) members.resize(PosList.size());
  figures.Show(members, [&](size_t place, SceneObject& figure, bool isNew) {
    const Item* const weapon = Item::GetItemByID(members[place].look.worn.WeaponID);
    // The hair's positions are numbered from 1, the places from 0.
    if (const Ref<HairController> hair = weapon ? figure.GetBelow<HairController>() : nullptr)
      hair->setZJSPos(weapon->Subtype2, static_cast<int>(place) + 1);
    // Set at each drawing, as the figure may have been made anew.
    if (place == 0) SelfPlayerObj = &figure;
    if (place == 0 && !isNew) return;  // he may be on his way
    figure.SetParent(PosList[place], Keep::Local);
    figure.SetLocalPosition(Vec3(0));
    figure.SetLocalEuler(Vec3(0));
  });
}

void ZhanJieSaiRoomController::SetViewPos() {
  constexpr Vec3 View(80, -0.44f, -6.5f), Aside(70, 0, 0);
  constexpr float Seconds = 1;
  Tween::Move(CCam, View, Seconds);
  if (!SelfPlayerObj) return;
  const Vec3 place = PosList.front()->Position();
  // He starts 70 to the side and arrives together with the camera: for a place at x = 80 he sets
  // out from x = 10. Without a figure only the camera moves.
  SelfPlayerObj->SetPosition(place - Aside);
  Tween::Move(SelfPlayerObj, place, Seconds);
}

void ZhanJieSaiRoomController::ShowPresenter() {
  constexpr int Outfit = 301;
  const Hero* const hero = GameCache::HeroDatas.Find(Outfit);
  // Without this row in the table the stage simply has no presenter.
  if (!hero) return;
  CharacterLook look;
  look.sex = 2;
  look.worn = {.TireID = hero->TireId, .ClothID = hero->ClothId, .ShoesID = hero->ShoesId};
  look.body = {1, 0.8f, 0.3f, 1};
  CharacterModel::Make(*this, look, [this](Ref<SceneObject> made) {
    if (!made) return;
    // The figure must hang below `presenter` before DJShow(), which looks for the animator there.
    made->SetParent(presenter, Keep::Local);
    DJShow();
  });
}

void ZhanJieSaiRoomController::DJShow() {
  if (const Ref<Animator> animator = presenter->GetBelow<Animator>()) animator->Trigger("Dance");
}
