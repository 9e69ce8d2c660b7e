/*
 * Looks after the name plate and the head picture of a fighter, and counts the time he is seen
 * through walls. Init asks for the plate, which is there only once its bundle has loaded, so the
 * other methods check NameObj before they use it. OnLateFrame sizes the plate by distance.
 * ShowXray sets a time that OnFrame runs down until it calls HideXray.
 */
#include "fight/fighter/FighterHead.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MathUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AppendObjectController.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/MenuViews.h"
#include "ui/UIFollow.h"
#include "ui/UIService.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<FighterHead> registered;

// Team mates have a name, and everybody for who looks on.
void FighterHead::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  IsShowName = GameCache::RoomInfo->isWatchBattleStyle ||
               (!pcm->PlayerInfo->IsMain() && pcm->PlayerInfo->IsMainPlayerFriendly && own);
  if (!pcm->PlayerInfo->ORoomUserInfo) return;
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(*this, "fightname", [this](std::shared_ptr<SceneObject> source) {
    const RoomUserInfo& seat = *pcm->PlayerInfo->ORoomUserInfo;
    NameObj = SceneObject::Copy(*source, LiveForEver::Instance->NameAndTitles);
    // IsShowName is read when the plate arrives, so a ShowName during the loading still counts.
    NameObj->SetActive(IsShowName);
    UIFollow& follow = *NameObj->GetOrAdd<UIFollow>();
    follow.target = Object();
    follow.above = Up * 2.4f;
    const FightNameMono& plate = *NameObj->Get<FightNameMono>();
    constexpr float Darker = 0.19f;
    const Colour team = pcm->PlayerInfo->SelfTrueColor();
    const Vec3 hsv = MathUtil::RGBConvertToHSV(team);
    plate.Fill(seat.name, seat.titleId);
    // The hue of the team at full saturation and 0.19 darker: a brightness of 0.9 becomes 0.71.
    const Colour name = MathUtil::HSVConvertToRGB({hsv.x, 1, hsv.z - Darker});
    plate.fName->SetTextColor(name);
    plate.fName->Get<Text>()->outline = UIService::OutlineOf(name);
    plate.fSignImg->SetImageColor(team);
  });
}

void FighterHead::ShowName(bool shown) {
  // The plates of team mates stay as Init set them.
  if (pcm->PlayerInfo->IsMainPlayerFriendly) return;
  IsShowName = shown;
  if (NameObj) NameObj->SetActive(shown);
}

void FighterHead::ShowSpeaking(bool speaks) {
  if (NameObj) (*NameObj->GetOrAdd<UIWrapper>())["Speaks"]->SetShow(speaks);
  if (UIHead) (*UIHead)["Speaks"]->SetShow(speaks);
}

void FighterHead::OnLateFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!NameObj || !own) return;
  const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow;
  const bool isRoyale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  // Who is out there looks over a team mate's shoulder.
  const Vec3 from = isRoyale && camera && camera->flowGameObject ? camera->flowGameObject->Position() : own->Position();
  // The plate shrinks by 0.4% of its size per unit: 0.8 at a distance of 50, nothing from 250 on.
  // The lower bound keeps the scale from turning negative, which would mirror it.
  NameObj->SetLocalScale(std::max(0.0f, 1 - 0.004f * glm::distance(Position(), from)));
}

void FighterHead::SetUIHead(bool dead) {
  if (!UIHead) return;
  const Colour colour = dead ? Colour(0.22f, 0.22f, 0.22f, 1) : Colour(1, 1, 1, 1);
  UIHead->SetRawImageColor(colour);
  UIHead->SetImageColor(colour);
  (*UIHead)["DieTime"]->SetShow(dead);
}

void FighterHead::SetUIHeadDropLine(bool online) {
  if (UIHead) (*UIHead)["DropLine"]->SetShow(!online);
}

// Seen through walls, and unable to hide in ink.
void FighterHead::ShowXray(float seconds) {
  Debuger::Log("开启透视");
  // A new call replaces the time that is left and doesn't add to it.
  XrayTime = seconds;
  pcm->playerBuffController->AddLimitLatentInkBuff();
  pcm->appendObjectController->SetRimColor(true);
}

void FighterHead::HideXray() {
  XrayTime = 0;
  // When IsCanBeSee is off, the limit on hiding is left as it is.
  if (!pcm->appendObjectController->IsCanBeSee) return;
  Debuger::Log("关闭透视");
  pcm->playerBuffController->limitLatentInk = false;
  pcm->appendObjectController->SetRimColor(false);
}

void FighterHead::OnFrame() {
  // At 0 nothing is counted, so HideXray runs once, in the frame in which the time runs out.
  if (XrayTime > 0 && (XrayTime -= Time::Delta()) <= 0) HideXray();
}

void FighterHead::OnDestroyed() {
  // The plate hangs below NameAndTitles and not below the fighter, so it would outlive him.
  if (NameObj) NameObj->Destroy();
}
