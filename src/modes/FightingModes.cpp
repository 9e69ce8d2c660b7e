// What single kinds of fights add to the screen.
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/cutaway.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/IMode.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/settlement/FightResult12.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

// Odd groups stand left, even ones right. The own fighter must exist already.
bool IsOwnLeft() { return GameCache::MainPlayer()->PlayerInfo->Group % 2 == 1; }

// Each part of a panel that stands for a side, in its colour: "Left/Score", "Right/Score".
void PaintSides(UIWrapper& panel, std::initializer_list<const char*> parts,
                const QxColor& left = GameCache::RoomInfo->LeftColor,
                const QxColor& right = GameCache::RoomInfo->RightColor) {
  // The part is joined to the side as it is: "/Score" finds a child of "Left", while "Mark" finds
  // its neighbour "LeftMark".
  for (const auto& [side, colour] : {std::pair("Left", left), {"Right", right}})
    for (const char* part : parts) panel[Format("{}{}", side, part)]->SetImageColor(colour.ToColor().Alpha(1));
}

}  // namespace

// Transport: how far each side has pushed the car, from the middle to its end of the bar.

void FightingUI::TransportUIInit(int leftValue, int rightValue, const QxColor& leftColor, const QxColor& rightColor) {
  UIWrapper& bar = *(*Window())["TransportTopUI"];
  bar.Show();
  // Colours come from the caller here, not from the room as in the other panels.
  PaintSides(bar, {"Image", "Mark", "LittleMark"}, leftColor, rightColor);
  ChangeMarkText(leftValue, rightValue);
}

// Values are percentages. At 0 a mark stands at the outer end, 246 from the middle, and it moves
// inwards as the value grows: 40 puts it at 246 - 222.5 * 0.4 = 157, and 100 at 23.5. The sign
// mirrors this for the left half.
void FightingUI::ChangeMarkText(int leftValue, int rightValue) {
  constexpr float Start = 23.5f, End = 246;  // of a half, beside the middle
  UIWrapper& bar = *(*Window())["TransportTopUI"];
  for (const auto& [side, value, sign] : {std::tuple("Left", leftValue, -1.0f), {"Right", rightValue, 1.0f}}) {
    bar[Format("{}Text", side)]->SetText(std::to_string(value));
    SceneObject& mark = bar[Format("{}LittleMark", side)]->Object();
    mark.SetLocalPosition({sign * (End - (End - Start) * static_cast<float>(value) / 100), mark.LocalPosition().y, 0});
  }
}

// Areas: the own score first, wherever the own side stands.

void FightingUI::TakeModUIInit() {
  UIWrapper& panel = *(*Window())["TakeModUI"];
  panel.Show();
  // Colours go by own and other, not by left and right. RefreScore and ShowHeld swap their numbers
  // in the same way, so colour and number stay together.
  const PlayerInfo& own = *OwnInfo();
  panel["OwnScore"]->SetImageColor(own.SelfTrueColor());
  panel["OtherScore"]->SetImageColor(own.EnemyTrueColor());
  panel["Held/Own"]->SetImageColor(own.SelfTrueColor());
  panel["Held/Other"]->SetImageColor(own.EnemyTrueColor());
}

void FightingUI::RefreScore() {
  UIWrapper& panel = *(*Window())["TakeModUI"];
  const IMode::Standing score = *IMode::Instance->Score();
  // With 30 on the left and 50 on the right, a fighter of group 2 reads 50 as the own score and 30
  // as the other.
  panel["OwnScore/Text"]->SetText(Format("我方{}", IsOwnLeft() ? score.left : score.right));
  panel["OtherScore/Text"]->SetText(Format("敌方{}", IsOwnLeft() ? score.right : score.left));
}

void FightingUI::ShowHeld(float left, float right) {
  UIWrapper& bar = *(*(*Window())["TakeModUI"])["Held"];
  // Takes shares from 0 to 1, by side of the field.
  bar["Own"]->SetFillAmount(IsOwnLeft() ? left : right);
  bar["Other"]->SetFillAmount(IsOwnLeft() ? right : left);
}

// Balloons

void FightingUI::InitWithFightStyle() {
  UIWrapper& panel = *(*Window())["Qiqiu"];
  panel.Show();
  // Each of these modes has a clock of its own in its panel, so UITime is pointed at that one.
  UITime = panel["Time"];
  PaintSides(panel, {""});
  panel["Ballon"]->SetImageColor(GameCache::RoomInfo->CenterColor.ToColor().Alpha(1));
}

void FightingUI::UpdateScoreUI(int leftScore, int rightScore) {
  UIWrapper& panel = *(*Window())["Qiqiu"];
  // Sides keep their places here; unlike in the areas mode, the own score isn't put first.
  panel["Left/Score"]->SetText(std::to_string(leftScore));
  panel["Right/Score"]->SetText(std::to_string(rightScore));
}

// Tower push: what is left of every tower and core, and who may use the cannon.

static constexpr std::pair<int, const char*> Cores[] = {{1, "Left"}, {0, "Right"}};

void FightingUI::InitTuitaStyle() {
  UIHead->Hide();
  UIWrapper& panel = *(*Window())["TuitaHeadImg"];
  panel.Show();
  UITime = panel["Time"];
  PaintSides(panel, {"/Filled", "/Energy"});
  CloseUp();
  const RoomInfo& room = *GameCache::RoomInfo;
  // The towers must be listed before this runs, since their images are found through them.
  const TowerListManager& towers = *TowerListManager::Instance;
  for (const int side : {1, 0})
    for (const Ref<Tower>& tower : towers.TowersOf(side))
      panel[Format("Image{}/Value", tower->myHomeLoc)]->SetImageColor(
          (side ? room.LeftColor : room.RightColor).ToColor().Alpha(1));
  TuitaLoadFullEnergyEff();
}

// Seen while a core is full.
void FightingUI::TuitaLoadFullEnergyEff() {
  // Hangs the glow on each core's node once and hides the node. UpdateTuitaStyle only switches it,
  // so no effect is made anew while the fight runs.
  UIWrapper& panel = *(*Window())["TuitaHeadImg"];
  for (const auto& [side, name] : Cores) {
    const Ref<SceneObject> glow = panel[Format("{}/Image", name)]->Object();
    EffectRecoveryManager::ShowOn(glow,
                                  EffectRecoveryManager::GetEffectGameObject("prompt_box", OwnInfo()->SelfTrueColor()));
    glow->SetActive(false);
  }
}

void FightingUI::UpdateTuitaStyle() {
  constexpr double Pause = 1;
  // Calls within a second of the last refresh end here, so calling it on each frame is cheap, and
  // the bars may lag by up to a second.
  if (Time::Now() - tuitaLastUpdateTime < Pause) return;
  tuitaLastUpdateTime = Time::Now();
  UIWrapper& panel = *(*Window())["TuitaHeadImg"];
  const TowerListManager& towers = *TowerListManager::Instance;
  const auto fill = [&panel](const std::string& node, float share) { panel[node]->Get<Image>()->SetFill(share); };
  for (const auto& [side, name] : Cores) {
    for (const Ref<Tower>& tower : towers.TowersOf(side))
      fill(Format("Image{}/Value", tower->myHomeLoc), tower->Left());
    const BaseCore& core = towers.CoreOf(side);
    fill(Format("{}/Filled", name), core.Left());
    // Energy is shown as a share of Full, and the glow below starts at the same mark at which this
    // bar is full.
    fill(Format("{}/Energy", name), core.Energy / BaseCore::Full);
    panel[Format("{}/Image", name)]->SetShow(core.Energy >= BaseCore::Full);
  }
  const CenterTowerManager& cannon = *CenterTowerManager::Instance;
  // 1 for left and 0 for right, which fits both the side numbers of the towers and the parity of
  // the seats.
  const int own = IsOwnLeft();
  fill("TurretState/NoActivatedBg/MyJDTBg/Field", towers.CoreOf(own).Energy / BaseCore::Full);
  // Whoever sits in the cannon counts before any energy. For a left fighter, seat 3 gives 3 % 2 =
  // 1 and so MyControlBg, seat 4 gives EnemyControlBg. Only with the seat empty does the own
  // core's energy choose between the other two.
  const char* const state = cannon.sitUserLoc ? cannon.sitUserLoc % 2 == own ? "MyControlBg" : "EnemyControlBg"
                            : towers.CoreOf(own).MyHomeEnergyEnough() ? "ActivatedBg"
                                                                      : "NoActivatedBg";
  // Shows one of the four and hides the rest. The string_view makes it compare the text; two bare
  // pointers would compare addresses.
  for (const char* other : {"NoActivatedBg", "ActivatedBg", "MyControlBg", "EnemyControlBg"})
    panel[Format("TurretState/{}", other)]->SetShow(other == std::string_view(state));
}

// Levels: lives and gold in place of the teams.

void FightingUI::InitPVEUI() {
  for (const Ref<UIWrapper>& node : {UIHead, UIMiniMap}) node->Hide();
  (*Window())["blood"]->Show();
  UIGold->Show();
  CloseUp();
  // Draws the number that is already held, so lives that were set before the screen was ready show
  // up as well.
  SetReliveChange(reliveChange);
}

// The task stands in their place.
void FightingUI::InitShizhanXunlianUI() {
  for (const Ref<UIWrapper>& node : {UIHead, UIMiniMap, UIRightTop}) node->Hide();
}

void FightingUI::SetReliveChange(int lives) {
  constexpr int Most = 6, Narrow = 3;
  // The clamped number is what is kept, so drawing it again gives the same picture.
  reliveChange = std::clamp(lives, 0, Most);
  UIWrapper& pips = *(*Window())["blood"];
  for (int i = 0; i < Most; ++i) pips[Format("Image{}", i)]->SetShow(i < reliveChange);
  // The background grows only from the fourth life on: up to 3 lives it is 115 wide, with 5 it is
  // 115 + 40 * 2 = 195, with 6 it is 235.
  pips["Bg"]->Object().GetRect()->SetWidth(115 + 40 * static_cast<float>(std::max(0, reliveChange - Narrow)));
}

void FightingUI::ShowGuards(int left) {
  UIWrapper& guards = *(*Window())["guards"];
  // The last guard takes the whole node away, so a 0 is never seen.
  guards.SetShow(left > 0);
  guards["Text"]->SetText(std::to_string(left));
}

void FightingUI::ShowBoss(const std::string& name, float left) {
  UIWrapper& bar = *(*Window())["Boss"];
  // left is the share of the boss's life; at 0 the bar goes, name and all.
  bar.SetShow(left > 0);
  bar["Name"]->SetText(name);
  bar["Left"]->SetFillAmount(left);
}

// Each frame. The number grows before it changes, and shrinks again.
void FightingUI::ShowPvEGoldCount() {
  constexpr size_t Digits = 4;
  constexpr float Largest = 1.2f, ASecond = 0.5f;
  std::string count = std::to_string(MonstersManager::GoldCount);
  // 37 becomes "0037", and longer numbers stay whole. It has to happen before the comparison
  // below, because the text on the screen is padded too.
  if (count.size() < Digits) count.insert(0, Digits - count.size(), '0');
  (*Window())["GoldKey"]->SetShow(MonstersManager::GoldKeyCount > 0);
  const Ref<UIWrapper> text = (*UIGold)["Text"];
  const bool isNew = text->text() != count;
  // The size on the screen is the only memory of the animation: above 1 means that it is still
  // running.
  const float size = text->Object().LocalScale().x;
  if (!isNew && size <= 1) return;
  // Half a unit a second takes 0.4 seconds from 1 to 1.2 and as long back. Should the count change
  // on the way up, the newest one is written at the top.
  const float next = std::clamp(size + (isNew ? ASecond : -ASecond) * Time::Delta(), 1.0f, Largest);
  // Comparing floats exactly works here because clamp returns Largest itself once the limit is
  // reached. From the next frame on the text is no longer new, and the size shrinks.
  if (next == Largest) text->SetText(count);
  text->Object().SetLocalScale(next);
}

// The shooting range: any weapon of the bag, and bare ground when one likes.

void FightingUI::InitDabachangUI() {
  for (const Ref<UIWrapper>& node : {UIHead, UIMiniMap}) node->Hide();
  CloseUp();
  UIShop->Show();
  (*UIShop)["Weapon"]->BindClick([] { Screens::Open("BagUI3"); });
  (*UIShop)["Clear"]->BindClick([] {
    // Wipes the paint of both sides, and the ink below goes up by a whole Max, enough for an empty
    // tank.
    PaintColorController::Instance->ResetAllColor();
    PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
    own.Ink.Add(own.Ink.Max);
  });
  (*UIShop)["Back"]->BindClick([] { GameCache::LeaveFight(); });
  // Shows the weapon already in hand; otherwise the button would have no icon of it until the next
  // change.
  ChangeDabachangWeaponImg(GameCache::MainPlayer()->PlayerInfo->weaponID);
}

void FightingUI::ChangeDabachangWeaponImg(int item) {
  const Item* const weapon = Item::GetItemByID(item);
  // An unknown item or one without an icon in the table leaves the old picture standing.
  if (const ArtResource* const icon = weapon ? GameCache::ArtResource.Find(weapon->Icon) : nullptr)
    (*UIShop)["Weapon/Icon"]->SetSprite(UIService::GetUISprite(icon->Url));
}

// Rises from what was hit, red when that fell.
void FightingUI::ShowDamage(Vec3 place, float damage, bool fells) {
  constexpr float Lasts = 0.9f, Rise = 60;
  const Ref<Camera> camera = Camera::Main();
  // Without a camera the point is -1 in z too, so the test below drops it together with what lies
  // behind the camera.
  const Vec3 point = camera ? camera->WorldToScreen(place) : Vec3(-1);
  if (point.z <= 0) return;
  const SceneObject& model = (*Window())["Damage"]->Object();
  // The node in the window is only a pattern. Copies go under the same parent and so share its
  // scale and layer, and several numbers can rise at once.
  const Ref<SceneObject> number = SceneObject::Copy(model, model.Parent());
  number->SetActive(true);
  number->Get<Text>()->Set(Format("{:.1f}", damage));
  // The pattern's own colour is left for a hit that fells; all others turn white.
  if (!fells) number->Get<Text>()->SetColour(Colour(1, 1, 1, 1));
  // Has to come before the Tween, which starts out from the local position that this gives.
  number->SetPosition(Vec3(Interface::ToUnits(Vec2(point)), 0));
  Tween::Move(*number, number->LocalPosition() + Up * Rise, Lasts);
  // Lives as long as the Tween runs, so it goes when it has risen its 60 units.
  number->Destroy(Lasts);
}

// The end of a tower push

// From above, one sees the core fall of those who lost.
Routine FightResult12::EnterGameOverForTower() {
  constexpr float Slow = 0.5f, Away = 10, CoreHeight = 4, UntilItFalls = 0.5f, Falls = 1.5f;
  const TowerListManager& towers = *TowerListManager::Instance;
  const IMode::Standing standing = *IMode::Instance->Score();
  // Side 1 is the left: 40 to 70 gives 1, so the left core falls. Equal scores give 0, the right
  // one.
  const int lost = standing.left < standing.right;
  const Ref<BaseCore> core = towers.CoreOf(lost);
  // Points from the lost core to the other one. The camera stands 10 up and 10 that way, and so
  // looks down at 45 degrees from the inner side.
  const Vec3 place = core->Position(), inwards = Normalise(towers.CoreOf(1 - lost).Position() - place);
  const Vec3 view = place + Up * Away + inwards * Away;
  SceneObject& camera = LiveForEver::CameraFlow->Object();
  camera.Place(view, LookRotation(place - view));
  const Ref<Cutaway> roof = camera.GetOrAdd<Cutaway>();
  roof->seen = place + Up * CoreHeight;
  roof->clear = CoreHeight;
  Time::SetScale(Slow);
  co_await Seconds(UntilItFalls);
  // Asked again after the wait, since the core may have gone from the scene meanwhile.
  if (core) core->ActionDeadForFightResult();
  co_await Seconds(Falls);
  // Handed to DoPathManager and not awaited, so the wait for the result doesn't depend on this
  // routine, which ends here.
  DoPathManager::Instance->Run(DoPathManager::Instance->WaitForResult());
}
