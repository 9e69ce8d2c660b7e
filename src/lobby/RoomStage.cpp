/*
 * Sets up the stage with its camera, places figures on it, and fills the name plates, the clock
 * and the list of chips in front. InitPosAndRotation and CreatePlatform must both have run before
 * StandOnSide, which reads the positions of the one and the platforms of the other. Seats count
 * from 1 throughout, and whether a brawl's stand is free is read from GameCache::RoomInfo.
 */
#include "lobby/RoomStage.h"

#include "data/CharacterRecords.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "lobby/RoomInfoUI.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"

namespace {

const RegisterComponent<RoomInfoUserInfoMono> plate;
const RegisterComponent<RoomRuneItemMono> chips;
const RegisterComponent<LuanDouChangeLoc> free;

// On the left platform; the right one mirrors it. Two seats share a place.
struct Place {
  Vec3 position;
  float scale;
};
constexpr Place Places[] = {
    {{-0.23f, -0.24f, 1.493f}, 1.05f},
    {{1.185f, -0.056f, 0.884f}, 1},
    {{-0.58f, 0.15f, -0.047f}, 1.05f},
    {{0.635f, 0.341f, -0.206f}, 1},
};
// Multiplying by this turns x around and keeps the rest: -0.23 on the left becomes 0.23 on the
// right.
constexpr Vec3 Mirror{-1, 1, 1};
constexpr Vec3 _playerLeftRotation{1, -9, 1}, _playerRightRotation{1, 11, 1};  // turned in a little
constexpr float LongestName = 110;                                             // units; longer ones are written smaller
constexpr float Darker = 0.19f;                                                // names than their colour
constexpr Vec3 OnStand{0, 0.85f, 0.61f};

}  // namespace

// The stage

void RoomStage::InitPosAndRotation() {
  for (const Place& place : Places) {
    _playerLeftPos.push_back(place.position);
    _playerRightPos.push_back(place.position * Mirror);
  }
}

void RoomStage::CreatePlatform(const char* name, float height, const RoomMono& view) {
  _platformObj = SceneObject::Make(name);
  _platformObj->SetPosition({0, height, 0});
  _leftPlatform = SceneObject::Make("Left", _platformObj);
  _leftPlatform->SetLocalPosition({2.175f, -0.856f, -6.2f});
  _rightPlatform = SceneObject::Make("Right", _platformObj);
  _rightPlatform->SetLocalPosition({-2.175f, -0.856f, -6.2f});
  const Ref<SceneObject> eye = SceneObject::Make("Camera", _platformObj);
  eye->SetLocalPosition({0, 1.75f, 4.77f});
  // The camera stands at z 4.77 and is turned by 180 degrees to face the platforms at z -6.2. That
  // is why the left platform has the positive x.
  eye->SetLocalEuler({10, 180, 0});
  cam = eye->Add<Camera>();
  cam->clearColour = {0, 0, 0, 0};
  // Higher screens see more above and below, so that everybody stays over his name.
  constexpr float Usual = 30, Height = 540;
  // The tangent is scaled, not the angle, so figures keep their size in interface units. A height
  // of 540 gives 30 degrees, and 720 gives about 39.3.
  cam->fieldOfView = 2 * glm::degrees(std::atan(std::tan(glm::radians(Usual / 2)) * Interface::Size().y / Height));
  cam->nearClip = 0.3f;
  cam->farClip = 25;
  view.ui_mod->SetParent(_platformObj, Keep::Local);
  view.ui_mod->SetLocalPosition(Vec3(0));
}

void RoomStage::DestroyPlatform() {
  if (_platformObj) _platformObj->Destroy();
}

void RoomStage::StandOnSide(SceneObject& figure, const RoomUserInfo& seat) const {
  // Seats 1 and 2 get place 0, seats 5 and 6 place 2, and seat 9 starts again at 0. Two seats can
  // share a number because the side picks the platform.
  const size_t place = static_cast<size_t>(seat.Loc() - 1) / 2 % std::size(Places);
  figure.SetParent(seat.IsLeftGroup ? _leftPlatform : _rightPlatform, Keep::Local);
  figure.SetLocalPosition((seat.IsLeftGroup ? _playerLeftPos : _playerRightPos)[place]);
  figure.SetLocalEuler(seat.IsLeftGroup ? _playerLeftRotation : _playerRightRotation);
  figure.SetLocalScale(Places[place].scale);
}

void RoomStage::StandOn(const Ref<SceneObject>& stand, SceneObject& figure) {
  figure.SetParent(stand, Keep::Local);
  figure.SetLocalPosition(OnStand);
  figure.SetLocalEuler(Vec3(1));
  // Undoes the scale that StandOnSide may have given the same figure.
  figure.SetLocalScale(1);
}

void RoomStage::PaintStands(const std::vector<Ref<SceneObject>>& stands) {
  int seat = 0;
  for (const Ref<SceneObject>& stand : stands)
    stand->GetBelow<MeshVisual>()->OwnMaterial().Set("_Color", TeamColours::GetDLDQxColor(++seat).ToColor());
}

void RoomStage::ShowFreeStands(const std::vector<Ref<LuanDouChangeLoc>>& places) {
  for (const Ref<LuanDouChangeLoc>& place : places) place->Object().SetActive(!place->HasPerson());
}

void RoomStage::SetBgColor(const RoomMono& view, const Colour& left, const Colour& right) {
  // Parts are found by their exact names in the template; those called otherwise keep their
  // colour.
  for (const Ref<MeshVisual>& part : view.ui_mod->AllBelow<MeshVisual>()) {
    if (part->Name() == "Left") part->OwnMaterial().Set("_Color", left);
    if (part->Name() == "Right") part->OwnMaterial().Set("_Color", right);
  }
}

bool LuanDouChangeLoc::HasPerson() const {
  return GameCache::RoomInfo->GetRoomUserByLoc(Loc, RoomInfo::InLobby) != nullptr;
}

void LuanDouChangeLoc::OnCreated() {
  // This just asks the server. The reply is not used, and nothing moves here.
  UIItem().BindClick(
      [this] { FightLinkUtil::Send("ChangeGroup", Json::Of({{"loc", Loc}, {"gid", Role::OwnId()}}), {}); });
}

// In front of it

void RoomInfoUserInfoMono::SetUserInfo(const RoomUserInfo& seat, const Colour& colour, float ownerAside) {
  Object().SetActive(true);
  InfoName->Set(Plain(seat.name));
  InfoImage->SetColour(colour);
  const Vec3 hsv = RoomInfoUI::RGBConvertToHSV(colour);
  // Keeps the hue, takes full saturation and lowers the brightness: 0.8 becomes 0.61.
  InfoName->SetColour(RoomInfoUI::HSVConvertToRGB({hsv.x, 1, hsv.z - Darker}));
  // The marks are placed from the middle of the name, so the text must be set first. A name 80
  // wide puts the ready mark at 55; one 150 wide counts as 110 and puts it at 70.
  const float half = std::min(Text::Width(InfoName->text, InfoName->size), LongestName) / 2;
  InfoReady->Object().SetLocalPosition({half + 15, 0, 0});
  InfoOwner->Object().SetLocalPosition({-half - ownerAside, 0, 0});
  InfoReady->SetShow(seat.Ready && !seat.isOwner);
  InfoOwner->SetShow(seat.isOwner);
  // The number is copied, because the seat may no longer exist when the plate is touched. Binding
  // again lets a plate serve another player.
  UIItem().BindClick([gid = seat.gid] { Screens::Open("PersonUI", gid); });
}

void RoomMono::HeartBeat(int seconds) const {
  constexpr Colour Grey = Colour::Bytes(165, 165, 165, 165);
  Time->Show();
  const Ref<SceneObject> number = _originText->Object(), shadow = _shadowText->Object();
  for (const Ref<UIWrapper>& text : {_originText, _shadowText}) text->SetText(std::to_string(seconds));
  // The last beat left the shadow at double size and faded out, so both are reset before it grows
  // again. The number takes 0.6 seconds and the shadow 0.8, which fits into beats a second apart.
  shadow->SetLocalScale(1);
  _shadowText->SetTextColor(Grey);
  Tween::Scale(number, 1.4f, 0.3f).Then([number] { Tween::Scale(number, 1, 0.3f); });
  Tween::Scale(shadow, 2, 0.4f).Then([shadow] { Tween::Fade(shadow, 0, 0.4f); });
}

// Chips

static bool SortRunesPage(const CharacterRunePage& a, const CharacterRunePage& b) { return a.Page < b.Page; }

// Page 1 counts when the role's settings name none.
int RoomMono::UsedRunePage() { return GameCache::GameUserInfo->roleConfig["runePage"].Int(1); }

std::vector<CharacterRunePage> RoomMono::ListRunes() const {
  std::vector<CharacterRunePage> crpRuneList = GameCache::GameUserInfo->CharacterRunePageList;
  // Works on a copy, so the cache keeps all pages. Those whose Lock is false are taken out.
  std::erase_if(crpRuneList, [](const CharacterRunePage& page) { return !page.Lock; });
  std::ranges::sort(crpRuneList, SortRunesPage);
  const auto own = std::ranges::find(crpRuneList, UsedRunePage(), &CharacterRunePage::Page);
  // The page in use is searched among the remaining ones, so the label says 暂无 if it was taken out
  // above.
  RuneTypeCnText->Set(own == crpRuneList.end() ? "暂无" : Plain(own->PageName));
  return crpRuneList;
}
