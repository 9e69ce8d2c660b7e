/*
 * Runs the screen of a battle royale by laying its own panel over the plain fight window. Show
 * loads that panel and opens the window; OnStarted ties buttons and game callbacks to methods;
 * OnFrame then refreshes the display, the quick parts each frame and the slow ones every few
 * frames. Room messages matter on the safe island, where players come and go. Going down passes
 * through ToMoyuHurt and coming back through the relive callback, which switch the same controls
 * off and on. Reported operations stop a rescue in progress.
 */
#include "modes/royale/ui/DTSFightingUI.h"

#include "core/Debuger.h"
#include "core/MapAction.h"
#include "data/CombatRows.h"
#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/ItemBuffBase.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightKeys.h"
#include "fight/hud/FightMenuUI.h"
#include "fight/hud/MapView.h"
#include "fight/hud/YoumeUICtr.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "modes/royale/AnQuanDaoModeManager.h"
#include "modes/royale/DTSMapItemManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"
#include "modes/royale/ui/DTSFightBagUI.h"
#include "modes/royale/ui/DTSFightResult1.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "modes/royale/ui/EquipBagUI.h"
#include "modes/royale/ui/ItemRow.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/GameKeys.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TouchWidgets.h"

static const RegisterComponent<DTSFightingMono> registered;
static const Screens::Is screen("DTSFightingUI", [](int) { DTSFightingUI::Show(); });

static constexpr const char* Extras = "dtsfightpanel";
static constexpr int Pause = 6;  // frames between two looks at what changes slowly

// Those that the player carries.
static std::vector<int> MatesPlates() {
  std::vector<int> plates;
  // The plate whose index is the own seat negated, -3 for seat 3, is left out, as the list is for
  // mates.
  for (const DTSItem* thing : DtsItems::HeldBy(DtsItems::OwnSeat()))
    if (thing->ItemId == DtsItems::RevivePlate && thing->Index != -DtsItems::OwnSeat()) plates.push_back(thing->Index);
  return plates;
}

static int MissingHealth() {  // percent
  return 100 - Truncate(100 * GameCache::MainPlayer()->PlayerInfo->Hp->GetProportion());
}

// The panel has to be loaded before the window opens, as the second callback copies it into the
// window and takes View from the copy. OnStarted and OnFrame use View without testing it.
void DTSFightingUI::Show() {
  AssetBundleLoaderMgr& bundles = *AssetBundleLoaderMgr::Instance;
  bundles.LoadUIAssetBundle(bundles, Extras, [](const std::shared_ptr<SceneObject>& extras) {
    OpenWindow("fightpanel", ComponentTypeOf<DTSFightingUI>(),
               [extras](UILogic& opened) {
                 auto& window = static_cast<DTSFightingUI&>(opened);
                 const Ref<SceneObject> above = SceneObject::Copy(*extras, window.Object());
                 above->GetRect()->Fill();
                 window.View = above->Get<DTSFightingMono>();
                 BInstance = &window;
               },
               {}, {});
  });
}

void DTSFightingUI::OnCreated() {
  Instance = this;
  UILogic::OnCreated();
  FindNodes();
  for (const char* other : {"HeadImg", "DLDHeadImg", "RightTop", "ReliveTime"}) (*Window())[other]->Hide();
  (*Window())["Help"]->Object().GetRect()->SetAnchoredPosition({94, 156});  // the bag stands there
  for (const char* const warning : {"InkNoEnough", "EngNoEnough", "CannotDown"})
    (*Window())[warning]->Object().GetRect()->SetAnchoredPosition({0, -104});
  Object().Add<FightKeys>();
  Init();
  // Waits out of sight until MoveToScreen sets the position back to 0.
  MoveToOut();
}

void DTSFightingUI::OnStarted() {
  InitWithPlayer();
  HideWarnings();
  ShowTeam();
  SetMiniMap();
  UpdatePersonInfoUI();
  (*Window())["Set"]->BindClick([] { Screens::Open("SetUI"); });
  ShowWayOut();
  GameDelegateMgr::RegDTSRoomInfoChange(*this, [this] { DTSRoominfoChange(); });
  GameDelegateMgr::RegDTSRelive(*this, [this] { ShowCombat(true); });
  GameDelegateMgr::RegDTSNarrowCallBack(*this, [this](DTSNarrowType phase) {
    if (phase == DTSNarrowType::开始缩圈) TellZone();
  });
  View->UIBagBtn->BindClick(DTSFightBagUI::Show);
  View->UIRescueBtn->BindClick([this] { OnClickRescue(); });
  View->AidBtn->BindClick([this] { Aid(); });
  View->UIMechBtn->BindClick(EquipBagUI::ShowSelectMechaPanel);
  View->UILeaveMech->BindClick([this] { FightingJijiaLeave(); });
  GameDelegateMgr::RegDTSFightBagChange(*this, [this] { DTSFightBagChangeCallBack(); });
  GameDelegateMgr::RegDTSFightEquipChange(*this, [this] { ShowWorn(); });
  GameDelegateMgr::RegDTSFightWeaponChange(*this, [this] { ShowWorn(); });
  // The heal button and ActivtSkill report an operation, too, so either breaks off a rescue.
  GameDelegateMgr::RegDoOperation(*this, [this](int) { InterruptRescue(); });
  View->HealBtn->BindClick([] {
    constexpr int UsesThing = 7;
    // Looked up again at the press, since the pack that ShowPacks offered may be used up by now.
    const DTSItem* const pack = DtsItems::PackFor(DtsItems::OwnSeat(), MissingHealth());
    if (!pack) return;
    GameDelegateMgr::CallDoOperation(UsesThing);
    DtsItems::Use(pack->Index);
  });
  // Hidden until a change of the bag finds a mate's plate in it.
  View->UIRescueBtn->Hide();
  if (MapAction::IsOnSafeIsland()) {
    View->Zone->SetActive(false);
    View->UIBagBtn->Hide();
  }
  InterruptRescue();
  ShowWorn();
}

void DTSFightingUI::OnDestroyed() {
  UILogic::OnDestroyed();
  if (AssetBundleLoaderMgr::Instance) AssetBundleLoaderMgr::Instance->UnLoadAssetBundle(Extras);
}

void DTSFightingUI::MoveToScreen() {
  constexpr double ToRead = 6;
  Debuger::Log("MoveToScreen");
  Object().SetLocalPosition(Vec3(0));
  const char* const goal = GameCache::RoomInfo->Rules().goal;
  if (goal && !MapAction::IsOnSafeIsland()) Call(goal, 0, ToRead);
}
void DTSFightingUI::MoveToOut() { Object().SetLocalPosition({2 * Screen::Width(), 0, 0}); }

void DTSFightingUI::ActivtSkill() {
  constexpr int UsesSkill = 2;
  if (OwnInfo()->IsCloudNotDoAct()) return;
  GameDelegateMgr::CallDoOperation(UsesSkill);
  if (const std::shared_ptr<BaseSkill> ultimate = Own()->activeSkill) ultimate->UserSkill();
}

// The button of the range serves here, too, without its key: one is never pressed by mistake.
void DTSFightingUI::ShowWayOut() {
  UIWrapper& shop = *(*Window())["shop"];
  // Of the shop node just the way back is kept, with a new text, place and click.
  for (const char* const other : {"Weapon", "Clear"}) shop[other]->Hide();
  UIWrapper& back = *shop["Back"];
  back["Key"]->Hide();
  back["Text"]->SetText("离开战斗");
  back.Object().GetRect()->SetAnchoredPosition({92, -152});  // right below the small map
  back.BindClick(FightMenuUI::AskToLeave);
  shop.Show();
}

// On the safe island: who comes, who leaves, and when all go into the battle.

void DTSFightingUI::DTSFightBagChangeCallBack() { View->UIRescueBtn->SetShow(!MatesPlates().empty()); }

void DTSFightingUI::DTSRoominfoChange() {
  DTSRoomInfo& told = *GameCache::DTSRoomInfos;
  if (!MapAction::IsOnSafeIsland()) return;
  switch (static_cast<DTSRoomOprType>(told.vTp)) {
    case DTSRoomOprType::加入大逃杀房间:
    case DTSRoomOprType::加入大逃杀队伍:
    case DTSRoomOprType::加入机器人队伍:
      return LetIn();
    case DTSRoomOprType::离开大逃杀队伍:
      // Takes the role out of the shared record, so that a repeated callback finds 0 there instead
      // of the same player.
      return LetOut(std::exchange(told.gid, 0));
    case DTSRoomOprType::开始战斗:
      return GameCache::DTSEnterFight();
    default:
      break;
  }
}

void DTSFightingUI::LetIn() {
  RoomInfo& room = *GameCache::RoomInfo;
  // Goes through a copy, so the room's list may change while players are added. Who is in
  // playerDic already is passed over.
  for (const RoomInfo::Seat& seat : RoomInfo::Seats(room.RoomUserList))
    if (!GameCache::playerDic.contains(seat->gid)) {
      ScenesManager::AddPlayer(*seat);
      AnQuanDaoModeManager::Stand(*seat);
    }
  room.CloneList();
  ShowTeam();
}

void DTSFightingUI::LetOut(int role) {
  RoomInfo& room = *GameCache::RoomInfo;
  // A role that isn't in the lobby list ends here. Otherwise a second message about the same
  // player would lower the count of the living again.
  if (!room.GetRoomUser(role, RoomInfo::InLobby)) return;
  if (role == Role::OwnId()) {
    room.RoomUserList.clear();
  } else {
    std::erase_if(room.RoomUserList, [role](const RoomInfo::Seat& seat) { return seat->gid == role; });
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(role)) fighter->Object().Destroy();
    GameCache::playerDic.erase(role);
    GameCache::RobotDic.erase(role);
    room.SetAlivePlayerCount(room.AlivePlayerCount() - 1);
  }
  room.CloneList();
  ShowTeam();
}

void DTSFightingUI::ShowTeam() { DTSPlayInfoItem::ShowAll(View->TeamGroup, GameCache::RoomInfo->MyDtsTeamGroup); }

// The small map. It shows what lies around the player; a tap opens the large one.

void DTSFightingUI::SetMiniMap() {
  const Ref<SceneObject> picture = (*UIMiniMap)["MiniImg/MapImg"]->Object();
  const Ref<MapView> map = picture->Add<MapView>();
  View->Marks->SetParent(picture, Keep::Local);
  DTSMapUI::MarkZone(*map, View->CurrentArea, View->TargetArea);
  DTSMapUI::MarkAirdrops(*map, View->Airdrops);
  // Mark 0 stands for box 0, and so on. The manager is fetched anew at each asking and may be
  // missing; with 3 boxes and 5 marks the last two get no place.
  for (size_t i = 0; i < View->Boxes.size(); ++i)
    map->Mark(View->Boxes[i], [i]() -> std::optional<Vec3> {
      const Ref<DTSMapItemManager> things = DTSMapItemManager::Instance;
      return things && i < things->boxes.size() ? std::optional(things->boxes[i]) : std::nullopt;
    });
  DTSMapUI::MarkMates(*map, View->FightSigns);
  DTSMapUI::MarkSign(*map, View->MySign, View->Line);
  map->tapped.Add(*this, [](Vec2) { DTSMapUI::Show(); });
  (*UIMiniMap)["FlyEmpty/FlyButton"]->BindClick(DTSMapUI::Show);
}

// Each frame

void DTSFightingUI::OnFrame() {
  if (!OwnInfo() || !DtsItems::OwnSeat()) return;
  AutoMove();
  UpdateInk();
  UpdateInkUI();
  ShowPot();
  changeTime -= Time::Delta();
  NoEnoughTip();
  ShowChangeCue();
  UpdateEnergy();
  UpdateEnergyUI();
  UpdateBombCD();
  UpdateBloodUI();
  ShowAid();
  // Up to here each frame, from here each sixth, ten times a second at 60 frames. ShowAid stands
  // above, so that a mate out of reach is noticed at once.
  if (Time::Frame() % Pause != 0) return;
  UpdatePersonInfoUI();
  ShowArmour();
  SetJiJiaUI();
  ShowPacks();
  PlaceGrenades();
  TellSea();
  UpdateMiniMapCameraSize();
}

// Closer after each shrink.
void DTSFightingUI::UpdateMiniMapCameraSize() {
  constexpr float Widest = 240, Least = 40, Step = 40, Takes = 2;  // metres, seconds
  const Zone& zone = DTSNarrowSafetyRangeManager::Now();
  // A shrink in progress is counted but not ended: number 3 gives 2 while it runs and 3
  // afterwards.
  const int ended = zone.NarrowSafetyRangeNum - (zone.phase == DTSNarrowType::开始缩圈);
  // Two ended shrinks aim at 240 - 80 = 160 metres, and five or more stay at 40. The way there is
  // gradual: 20 metres a second, and since a call covers 6 frames, 2 metres a call at 60 frames a
  // second.
  OrthoSize =
      std::max({Least, Widest - Step * static_cast<float>(ended), OrthoSize - Step / Takes * Time::Delta() * Pause});
  if (const auto map = (*UIMiniMap)["MiniImg/MapImg"]->Get<MapView>()) map->Look(Own()->Position(), OrthoSize);
}

// Above the button of the own grenade, wherever fingers or keys want that one.
void DTSFightingUI::PlaceGrenades() {
  constexpr Vec3 Beside{-32, 84, 0};
  View->Grenades->SetPosition((*Window())["BombEmpty"]->Object().Position() + Beside);
}

// Where the beach goes down to it.
void DTSFightingUI::TellSea() {
  constexpr float Low = -1.1f;
  // Seconds, and not the frames of the Pause above. While he stays low, the warning comes back
  // after this time.
  constexpr double Pause = 6;
  if (Own()->Position().y > Low || Time::Now() < seaToldAt + Pause) return;
  seaToldAt = Time::Now();
  Call("前面是深水，掉下去会受伤！", 0);
}

// Who stands where it will be poisonous has to go.
void DTSFightingUI::TellZone() {
  constexpr int Horn = 60116;
  if (!OwnInfo()) return;
  // Tested against the next circle, not the present one: who is still inside the present one but
  // outside the next is told to run.
  const bool isSafe = DTSNarrowSafetyRangeManager::Now().next.Holds(Own()->Position());
  Call(isSafe ? "安全区开始缩小了！" : "安全区开始缩小，快往圈里跑！", Horn, 3);
}

// The last ones are counted aloud.
void DTSFightingUI::UpdatePersonInfoUI() {
  constexpr int Few = 5;
  const int alive = GameCache::RoomInfo->AlivePlayerCount();
  // Seven to five is told; five to five isn't, nor is a fall to 1. The exchange comes first in the
  // condition, so left is kept up to date even while many are alive. It starts at 0, which keeps
  // the first call silent.
  if (alive < std::exchange(left, alive) && alive <= Few && alive > 1) Call(Format("只剩{}人了！", alive), 0);
  View->SurplusNum->Set(std::to_string(alive));
  View->KillNum->Set(std::to_string(OwnInfo()->PKill));
}

void DTSFightingUI::UpdateBloodUI() {
  const HpUtil& hp = *OwnInfo()->Hp;
  const bool stands = OwnInfo()->ORoomUserInfo->HpDieState == DieState::未死亡;
  // Rounded up, so 0.3 health shows as 1 and a fighter who barely stands isn't shown with 0.
  View->BloodValue->Set(stands ? Format("{} / {}", Truncate(std::ceil(hp.Cur())), Truncate(hp.Max)) : "0");
  View->BloodField->SetFill(stands ? hp.GetProportion() : 0);
}

// Beside a mate who is down there is a button. One press helps him up, if nobody goes away meanwhile.
void DTSFightingUI::ShowAid() {
  constexpr float Touch = 1.6f;  // metres
  const PlayerControllerManager& own = *Own();
  // The own seat is in the team as well, but can't match: the search is made while he stands.
  const auto needsHelp = [&own](const RoomInfo::Seat& mate) {
    return mate->HpDieState == DieState::倒地 && mate->pcm &&
           glm::distance(mate->pcm->Position(), own.Position()) < Touch;
  };
  const RoomInfo::Seats& team = GameCache::RoomInfo->MyDtsTeamGroup;
  const bool stands = OwnInfo()->ORoomUserInfo->HpDieState == DieState::未死亡;
  const auto mate = stands ? std::ranges::find_if(team, needsHelp) : team.end();
  const RoomInfo::Seat touched = mate == team.end() ? nullptr : *mate;
  // Goes on just when the touched mate changes. Without this the lines below would kill a running
  // help and empty its bar in each frame.
  if (std::exchange(aided, touched) == touched) return;
  AidTweener.Kill();
  View->ShowImage->SetFill(0);
  // Aid hides the button while the bar fills; the next mate needs it back.
  View->AidBtn->SetShow(true);
  View->AidLoadingBar->SetActive(aided != nullptr);
}

void DTSFightingUI::Aid() {
  if (!aided) return;
  View->AidBtn->Hide();
  AidTweener = Tween::Fill(View->ShowImage->Object(), 1, DtsReferee::HelpTakes).Ease(Linear).OnStep([this] {
    // Tested again, since the mate or his fighter may be gone since the press.
    if (aided && aided->pcm) DtsReferee::Help(*Own(), *aided->pcm);
  });
}

void DTSFightingUI::ShowWorn() {
  // His hand follows a frame later.
  const int held = OwnInfo()->ORoomUserInfo->UserEquips.WeaponID;
  // An id without an item leaves the last weapon on display.
  if (const Item* const weapon = Item::GetItemByID(held)) View->UIChangeWeapon->Show(*weapon, 1);
  ShowArmour();
  RefreashBagInfo();
}

void DTSFightingUI::RefreashBagInfo() {
  const auto [AllMass, AllWeight] = DtsItems::LoadOf(DtsItems::OwnSeat());
  UIWrapper& bar = *View->UIWeightJDT;
  // 30 of 50 fills 0.6. The casts come before the division, which would give 0 in whole numbers.
  bar["Field"]->Object().Get<Image>()->SetFill(static_cast<float>(AllMass) / static_cast<float>(AllWeight));
  bar["Text"]->SetText(Format("{}/{}", AllMass, AllWeight));
}

void DTSFightingUI::ShowArmour() {
  const DTSItem* const armour = DtsItems::Worn(DtsItems::OwnSeat(), static_cast<int>(TbItemSubType1::护甲));
  const Item* const row = armour ? Item::GetItemByID(armour->ItemId) : nullptr;
  View->UIHujia->SetActive(row != nullptr);
  if (!row) return;
  View->HujiaIcon->Show(*row, 1);
  // HP counts in hundredths of full: 75 fills 0.75.
  View->HujiaField->SetFill(static_cast<float>(armour->HP) * 0.01f);
}

// In a mech one neither dives nor throws.
void DTSFightingUI::SetJiJiaUI() {
  const bool sits = static_cast<bool>(Own()->appendObjectController->JiJiaObject);
  const bool stands = OwnInfo()->ORoomUserInfo->HpDieState == DieState::未死亡;
  View->UIMechBtn->SetShow(!sits && stands && EquipBagUI::HasWhole());
  View->UILeaveMech->SetShow(sits);
  if (sits && EquipBagUI::Instance) EquipBagUI::Instance->Close();
  // Who is down has these two hidden by ShowCombat; setting them here would bring them back while
  // he lies.
  if (stands)
    for (const char* button : {"BombEmpty", "ChangeEmpty"}) (*Window())[button]->SetShow(!sits);
}

void DTSFightingUI::FightingJijiaLeave() {
  selectedMechType = JiJiaMessageType::None;
  DaTaoShaModeManager::Board(*OwnInfo(), JiJiaType::None);
}

// Beside his health, so that nobody has to open his bag in a fight. The first time that he needs one he hears of it.
void DTSFightingUI::ShowPacks() {
  constexpr int Hurt = 50;
  const uint8_t own = DtsItems::OwnSeat();
  const int missing = MissingHealth();
  const DTSItem* const pack = DtsItems::PackFor(own, missing);
  const Item* const row = pack ? Item::GetItemByID(pack->ItemId) : nullptr;
  const bool stands = OwnInfo()->ORoomUserInfo->HpDieState == DieState::未死亡;
  View->HealBtn->SetShow(row && missing > 0 && stands);
  // Returns before the hint, so it isn't used up while he has no pack or lies on the ground.
  if (!row || !stands) return;
  const auto same = [row](const DTSItem* thing) { return thing->ItemId == row->ID; };
  View->Pack->Show(*row, static_cast<int>(std::ranges::count_if(DtsItems::HeldBy(own), same)));
  // The first loss above 50 is told, at 51 but not at 50. The flag is set behind the first test,
  // so small wounds don't spend it.
  if (missing > Hurt && !std::exchange(toldOfPacks, true))
    Call(Mouse::Exists() ? GameKey::Tell("快没血了！按 {Heal} 用药包") : "快没血了！点药包治疗", 0, 3);
}

// Dead mates come back when somebody carries their plates home. It takes a while, and nothing else may be done
// meanwhile.

void DTSFightingUI::OnClickRescue() {
  constexpr int FirstAid = 34;  // kind of buff
  const Item* const plate = Item::GetItemByID(DtsItems::RevivePlate);
  if (!plate || MatesPlates().empty()) return;
  if (!rescue.Done()) return Msg::Show("正在救援中");
  float share = 1;
  if (const Ref<PlayerBuffController> buffs = Own()->playerBuffController)
    for (const auto& buff : buffs->SelfBuffList)
      if (buff->SBuff->BuffType == FirstAid) {
        // Buffs add up: two of 20 leave 0.6 of the time, so 10 seconds become 6.
        share -= static_cast<float>(buff->value) * 0.01f;
        Debuger::Log("急救加成：{}", share);
      }
  View->RescueInfo->SetActive(true);
  // More than 100 in all would make the time negative, so it ends at 0. Rescue then skips its loop
  // and goes straight to handing the plates back.
  rescue = Run(Rescue(std::max(0.0f, share) * plate->RescueTime));
}

Routine DTSFightingUI::Rescue(float seconds) {
  for (float left = seconds; left > 0; left -= Time::Delta()) {
    // With 4 of 10 seconds left the picture is filled to 0.6. A time of 0 doesn't get here, so
    // nothing is divided by it.
    View->RescueFilledImg->SetFill(1 - left / seconds);
    View->ResuceTimeText->Set(Format("{:F1}", left));
    // Waits for the next frame here, which is where InterruptRescue can stop it; the plates are
    // then kept.
    co_await NextFrame();
  }
  View->RescueInfo->SetActive(false);
  // Read at the end, so plates lost or found meanwhile count. The list holds indexes of its own,
  // so the bag may change during the loop.
  for (const int plate : MatesPlates()) DtsItems::HandBack(plate);
}

void DTSFightingUI::InterruptRescue() {
  rescue.Stop();
  View->RescueInfo->SetActive(false);
}

// Down, up and out

void DTSFightingUI::ShowCombat(bool able) {
  for (const char* button : {"JumpButton", "FightButton", "BombEmpty", "ChangeEmpty", "EngSkill"})
    (*Window())[button]->SetShow(able);
  if (able) ShowControls(true);
  View->UIStandValue->SetActive(!able);
}

void DTSFightingUI::ToMoyuHurt() {
  // Lets go of the button before ShowCombat hides the fight controls, so that it doesn't stay
  // pressed while he lies.
  normalButton->OnPointerUp();
  InterruptRescue();
  ShowCombat(false);
}

bool DTSFightingUI::IsWinResult() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // The team number of the first member stands for the team. With an empty team any standing
  // fighter means no victory.
  const RoomInfo::Seat own = room.MyDtsTeamGroup.empty() ? nullptr : room.MyDtsTeamGroup[0];
  bool somebody = false;
  for (const RoomInfo::Seat& seat : room.FightRoomUserList) {
    // Who is down but not dead counts as out here, too. If nobody stands at all, somebody stays
    // false and there is no victory.
    if (seat->HpDieState != DieState::未死亡) continue;
    if (!own || seat->teamNumber != own->teamNumber) return false;
    somebody = true;
  }
  return somebody;
}

// Who is out no longer talks with those who fight on. After a victory the settlement comes by itself.
void DTSFightingUI::FinishFight() {
  if (const Ref<YoumeUICtr> talk = Object().GetBelow<YoumeUICtr>()) talk->OnClickButtonReturn();
  View->UIStandValue->SetActive(false);
  if (!IsWinResult()) DTSFightResult1::Show();
}
