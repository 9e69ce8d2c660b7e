// Who fights: a picture of everybody at the top of the fight's screen, the left team on the left.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "ui/RTTManager.h"

// Fills the row of heads at the top of the fight's screen. StartLoadHeadImages picks by fight
// style: one training style gets no heads, balloons hide the block, and the rest go on to
// LoadHeadImages. That walks playerDic, gives every seated fighter a picture through ShowHead, and
// makes each side's coloured band as wide as its heads need. Odd seats belong to the left, even
// ones to the right.
void FightingUI::StartLoadHeadImages() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.MFightStyle() == FightStyle::训练关卡1) return;
  if (room.MFightStyle() == FightStyle::抢气球) return UIHead->Hide();
  LoadHeadImages();
}

void FightingUI::LoadHeadImages() {
  const RoomInfo& room = *GameCache::RoomInfo;
  constexpr float HeadWidth = 44, ScoreWidth = 84, NoScore = 30;
  const float first = room.Rules().hasBoard ? NoScore : ScoreWidth;  // how much lies before the first head
  // Index 0 is the right side and 1 the left, to match Loc() % 2. Four odd seats without a board
  // give 84 + 4 * 44 = 260.
  float width[] = {first, first};
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (const Ref<RoomUserInfo> seat = fighter ? fighter->PlayerInfo->ORoomUserInfo : nullptr) {
      ShowHead(*fighter, *seat);
      width[seat->Loc() % 2] += HeadWidth;
    }
  for (const auto& [side, colour, odd] : {std::tuple("Left", room.LeftColor, 1), {"Right", room.RightColor, 0}}) {
    const Ref<UIWrapper> band = (*UIHead)[side];
    band->SetImageColor(colour.ToColor().Alpha(1));
    band->Object().GetRect()->SetWidth(width[odd]);
    (*UIHead)[Format("{}Top", side)]->Object().GetRect()->SetAnchoredPosition(
        {(ScoreWidth - first) * (odd ? 1 : -1), 0});
  }
}

// DLDUpdateKill looks its node up by the plain seat number, so in a brawl both meet at the same
// picture as long as this returns Loc().
int FightingUI::PlaceOfHead(const RoomUserInfo& seat) const { return seat.Loc(); }

void FightingUI::ShowHead(PlayerControllerManager& fighter, const RoomUserInfo& seat) {
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  const char* const list = brawl ? "Item" : seat.Loc() % 2 ? "LeftTop" : "RightTop";
  const Ref<UIWrapper> node = (*(brawl ? UIDLDHead : UIHead))[Format("{}/Image{}", list, PlaceOfHead(seat))];
  node->Show();
  // The fighter keeps its node, because EachSecond later marks dropped players through
  // fighter.head.
  fighter.head->UIHead = node;
  if (brawl) (*node)["Kill/Text"]->SetTextColor(fighter.PlayerInfo->SelfTrueColor());
  RTTManager::ShowHead(node, CharacterLook::Of(seat).In(fighter.PlayerInfo->SelfTrueColor()));
}

void FightingUI::DLDUpdateKill(int seat, int kills) {
  if (GameCache::RoomInfo->IsDaLuanDouMode())
    (*UIDLDHead)[Format("Item/Image{}/Kill/Text", seat)]->SetText(std::to_string(kills));
}
