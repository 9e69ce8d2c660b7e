/*
 * Fills and animates one row of a score list. Figures go from the living fighter into his seat
 * with TakeFigures, and from the seat into the widgets with SetRoomUserInfo. The row keeps that
 * seat, and ShowScore and DoPlayeTween read it, so they need SetRoomUserInfo before them.
 */
#include "fight/settlement/ResultItem.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/FightController.h"
#include "net/ServerAPI.h"
#include "ui/Gradient.h"
#include "ui/ItemFacts.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

static const RegisterComponent<ResultItem> registered;

bool ResultItem::TakeFigures(class RoomUserInfo& seat) {
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(seat.gid);
  // The seat is left untouched then, with whatever figures it had.
  if (!fighter) return false;
  const PlayerInfo& info = *fighter->PlayerInfo;
  seat.score = info.PScore;
  seat.kill = info.PKill;
  seat.die = info.PDie;
  seat.kdi = info.PKDI();
  return true;
}

void ResultItem::SetRoomUserInfo(RoomInfo::Seat seat) {
  _roomUserInfo = std::move(seat);
  const class RoomUserInfo& user = *_roomUserInfo;
  Grade->Set(std::to_string(user.grade));
  Name->Set(Plain(user.name));
  KD->Set(Format("{:#0.00}", user.kdi));
  ShowScore(Truncate(user.score));
  Weapon->SetSprite(ItemFacts::Icon(user.UserEquips.WeaponID));
  // Step 0 means no rank yet, so there is no sprite to ask for.
  Rank->SetShow(user.step != 0);
  if (user.step) Rank->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(user.step)));
  RTTManager::ShowHead(Head, CharacterLook::Of(user).In(FightController::GetSelfColor(user)));
}

// Takes the score apart from the seat, so that a page can show another one beside the same kills
// and deaths.
void ResultItem::ShowScore(int score) {
  Score->Set(Format("{}/{}/{}", _roomUserInfo->kill, _roomUserInfo->die, score));
}

void ResultItem::SetItemColor(const Colour& colour) {
  constexpr float Step = 50 / 255.0f;
  // A channel of 0.5 runs from about 0.70 at the start to 0.30 at the end. Nothing is clamped
  // here, and the opacity stays.
  const auto lit = [&](float by) { return Colour{colour.r + by, colour.g + by, colour.b + by, colour.a}; };
  ColorGradient->setStartColor(lit(Step));
  ColorGradient->setEndColor(lit(-Step));
  HeadBG1Image->SetColour(colour);
}

void ResultItem::DoPlayeTween() {
  constexpr float Outside = 1200, Place = 195, OwnOpacity = 0.4f;
  const int id = _roomUserInfo->gid;
  const bool own = id == Role::OwnId();
  AddFriend->SetShow(!own && !GameCache::GameUserInfo->FindFriend(id));
  AddFriend->BindClick([this] {
    ServerAPI::FriendOPAddFriend(_roomUserInfo->cid, {*this, [this](const Reply& reply) {
                                                        // After a failed request the button stays for
                                                        // another try.
                                                        if (reply) AddFriend->Hide();
                                                      }});
  });
  // The fainter background marks the player's own row, except in a brawl.
  if (own && !GameCache::RoomInfo->IsDaLuanDouMode()) ColorGradient->Object().GetOrAdd<Group>()->SetAlpha(OwnOpacity);
  Tween::MoveLocalX(Object(), Place, 0.5f).From(Outside);
}
