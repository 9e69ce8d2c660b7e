// The figures of a room's members, and what they stand on.
#include "core/MathUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "figures/EquipsController.h"
#include "lobby/RoomInfoUI.h"
#include "ui/CharacterModel.h"
#include "ui/Screens.h"

namespace {

bool IsBrawl() { return GameCache::RoomInfo->IsDaLuanDouMode(); }

// Seats have colours of their own in a brawl, sides have them elsewhere. Clothes, weapons and name
// plates all ask here, so that one member's colours agree.
Colour GetSelfColor(const RoomUserInfo& seat) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (IsBrawl()) return TeamColours::GetDLDQxColor(seat.Loc()).ToColor();
  return (seat.IsLeftGroup ? room.LeftColor : room.RightColor).ToColor();
}

}  // namespace

void RoomInfoUI::CreatePlatform() {
  RoomStage::CreatePlatform("RoomInfoPlatform", -1000, *View);
  PaintStands(View->stands);
}

// A pad for each seat, in rooms that have a number of players of their own.
void RoomInfoUI::CreateFuHuodian() {
  constexpr float Small = 0.3f;
  const auto maxPlayerCount = static_cast<size_t>(GameCache::RoomInfo->PersonLimit);
  // Only what is missing is added, so the method may be called on each refresh. When the limit
  // falls, the surplus pads stay.
  while (_fuhuodianObjList.size() < maxPlayerCount) {
    Ref<SceneObject> pad;
    CharacterModel::MakePlain("Model/Models/RoomInfoFuhuodian.rs", [&](Ref<SceneObject> made) { pad = made; });
    // The loop ends only when the list grows. A pad that is not there at once therefore ends the
    // method, and a later call goes on from the same index.
    if (!pad) return;
    const size_t index = _fuhuodianObjList.size();
    const bool isLeft = index % 2 == 0;
    pad->SetParent(isLeft ? _leftPlatform : _rightPlatform, Keep::Local);
    // Pads alternate between the sides, and each pair moves one place on: index 5 is on the right
    // at place 5 / 2 = 2. Beyond the last place they start over. The size of the left list bounds
    // both, so the right one must not be shorter.
    pad->SetLocalPosition((isLeft ? _playerLeftPos : _playerRightPos)[index / 2 % _playerLeftPos.size()]);
    pad->SetLocalScale(Small);
    _fuhuodianObjList.push_back(pad);
  }
}

void RoomInfoUI::UpdateFuhuodian() {
  const std::vector<int>& open = GameCache::RoomInfo->canUseLocList;
  for (size_t i = 0; i < _fuhuodianObjList.size(); ++i) {
    // Seats count from 1 and pads from 0, so pad 4 is open when the list holds 5.
    const bool isOpen = std::ranges::find(open, static_cast<int>(i) + 1) != open.end();
    _fuhuodianObjList[i]->SetActive(!IsBrawl());
    _fuhuodianObjList[i]->Find("Close")->SetActive(!isOpen);
  }
}

// Where there is no other side, the own one stands in the middle.
void RoomInfoUI::ChangeLayout() {
  constexpr float Aside = 13, Names = 232;  // degrees, and what they are on the screen
  const bool squad = Kind().begins == RoomScreen::Begin::Match;
  // Neither a brawl nor a squad counts as alone, even if the room is one-sided. The camera, the
  // names, the VS sign and the side buttons all follow this one decision.
  const bool brawl = IsBrawl(), alone = !brawl && !squad && GameCache::RoomInfo->IsOneSided();
  // Alone, the camera turns to 180 - 13 = 167 degrees, and the names below move by 232 to stay
  // with the figures.
  cam->Object().SetLocalEuler({10, alone ? 180 - Aside : 180, 0});
  View->LuanDouName->SetShow(brawl);
  View->LuanDouPosObj->SetActive(brawl);
  View->Sides->SetActive(!brawl);
  View->Sides->Find("Opponents")->SetActive(!alone);
  View->NormalName->SetShow(!brawl);
  View->NormalName->Object().GetRect()->SetAnchoredPosition({alone ? Names : 0, 0});
  View->VS->SetShow(!brawl && !alone);
  for (const Ref<UIWrapper>& node : {View->LeftBtnBtn, View->RightBtnBtn}) node->SetShow(!brawl && !alone && !squad);
  const RoomInfo::Seats& seats = GameCache::RoomInfo->RoomUserList;
  const auto left = std::ranges::count_if(seats, [](const RoomInfo::Seat& seat) { return seat->IsLeftGroup; });
  // Whoever is not on the left counts as right: of 5 members with 3 on the left, the right shows
  // 2.
  for (const auto& [text, count] : {std::pair(View->LeftNum, left), {View->RightNum, std::ssize(seats) - left}}) {
    text->Object().SetActive(squad || (IsUGC() && !alone));
    text->Set(Format("{} / 4", count));
  }
}

// Two sides in their colours, or everything in the own one.
void RoomInfoUI::SetBgColor() {
  const RoomInfo& room = *GameCache::RoomInfo;
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  // The colour of a brawl comes from his own seat. Without a seat the sides' colours below are
  // used, and self is not touched.
  if (IsBrawl() && self) return LuandouSetbgmt(self->Loc());
  const bool squad = Kind().begins == RoomScreen::Begin::Match;
  const bool own = room.IsOneSided() && !squad && self;
  RoomStage::SetBgColor(*View, own ? GetSelfColor(*self) : room.LeftColor.ToColor(),
                        own ? GetSelfColor(*self) : room.RightColor.ToColor());
}

// In the colour of a brawl's seat.
void RoomInfoUI::LuandouSetbgmt(int loc) {
  const Colour colour = TeamColours::GetDLDQxColor(loc).ToColor();
  RoomStage::SetBgColor(*View, colour, colour);
}

void RoomInfoUI::RoomUserAddAndRemove() {
  // Both lists are hidden, because the mode may have changed since the last call, and the plates
  // of the other list would stay on the screen.
  for (const auto* const plates : {&View->NameInfoList, &View->LDNameInfoList})
    for (const Ref<RoomInfoUserInfoMono>& plate : *plates) plate->Object().SetActive(false);
  // A copy, since the callback finds a member by his index in the list built from it. The two stay
  // in step even if the room's own list changes meanwhile.
  const RoomInfo::Seats seats = GameCache::RoomInfo->RoomUserList;
  std::vector<MemberFigures::Member> list;
  for (const RoomInfo::Seat& seat : seats)
    list.push_back({seat->gid, ChangePlayerColor(CharacterLook::Of(*seat), *seat)});
  members.Show(list, [&](size_t index, SceneObject& figure, bool isNew) {
    // A person who comes in puts off the next robot, which leaves time for more people; a robot
    // that comes in does not.
    if (isNew && !seats[index]->isRobot) ResetAddRebootTime();
    UpdateInfo(*seats[index], figure);
  });
}

CharacterLook RoomInfoUI::ChangePlayerColor(CharacterLook look, const RoomUserInfo& rInfo) {
  return look.In(GetSelfColor(rInfo));
}

void RoomInfoUI::UpdateInfo(const RoomUserInfo& rInfo, SceneObject& playerObj) {
  // Seats count from 1. A seat of 0 would wrap to a huge index, which the check against the number
  // of stands catches, so that figure goes to a side instead.
  const size_t stand = static_cast<size_t>(rInfo.Loc() - 1);
  if (IsBrawl() && stand < View->stands.size())
    StandOn(View->stands[stand], playerObj);
  else
    StandOnSide(playerObj, rInfo);
  if (IsUGC()) playerObj.SetLocalEuler(Vec3(1));  // looks straight ahead
  playerObj.Get<EquipsController>()->ChangeColorOfWeapon(GetSelfColor(rInfo));
  SetUserInfo(rInfo);
}

void RoomInfoUI::SetUserInfo(const RoomUserInfo& seat) {
  const float OwnerAside = Kind().anyMode ? 20 : 10;
  const auto& plates = IsBrawl() ? View->LDNameInfoList : View->NameInfoList;
  const size_t index = static_cast<size_t>(seat.Loc() - 1);
  // A seat beyond the plates, or one of 0 that has wrapped, simply gets no plate.
  if (index < plates.size()) plates[index]->SetUserInfo(seat, GetSelfColor(seat), OwnerAside);
}

Vec3 RoomInfoUI::RGBConvertToHSV(const Colour& colour) { return MathUtil::RGBConvertToHSV(colour); }
Colour RoomInfoUI::HSVConvertToRGB(const Vec3& hsv) { return MathUtil::HSVConvertToRGB(hsv); }
