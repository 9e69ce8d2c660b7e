/*
 * Leads a new player through a first fight, step by step along a table. FirstFight walks the rows
 * by rising id; a row's ScriptName picks an entry of Scripts, whose `before` sets the scene ahead
 * of the row's speech and whose `run` waits until the task is done. Chapter steps leave a bookmark
 * with the player's place, from which GoOn resumes later. KeepInk refills the ink alongside the
 * steps until a row brings in "ChangeButton".
 */
#include "tutorial/Courses.h"

#include "character/profile/ChangeNameUI.h"
#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Rewards.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightMenuUI.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/PotUI.h"
#include "fight/model/AppendObjectController.h"
#include "net/ServerAPI.h"
#include "tutorial/Guider.h"
#include "ui/NewGuiderUI.h"
#include "ui/SetPaticleColor.h"
#include "ui/ShowItemBaseMono.h"

namespace {

PlayerControllerManager& Me() { return *GameCache::MainPlayer(); }

// Who drags the right stick knows how.
void HideHintOnceHeTurns(const Scope& step, Ref<GuiderUI> ui) {
  // The listener is tied to the step's Scope, so a later step's hint isn't hidden by it.
  FightingUI::Instance->FightRightJoy->OnJoyStickTouchMove.Add(step, [ui](Vec2) { ui->HideHint(); });
}

// Balloons, one after the other: the weapon fires while he aims at one.
Routine Aim(Ref<GuiderUI> ui) {
  const Scope step;
  HideHintOnceHeTurns(step, ui);
  ServerAPI::SendGuideStep(GuideStep::操作引导开启攻击);
  for (const char* const balloon : {"Balloon1", "Balloon2", "Balloon3"}) {
    co_await ui->lesson->Aims(balloon, true);
    ui->HideHint();  // he knows how
  }
  co_await ui->ShowGoalFinish();
}

// To the pad that throws him to the training ground.
Routine Walk(Ref<GuiderUI> ui) {
  ui->lesson->PointAt("Vortex");
  ui->lesson->Pitch(-30);
  co_await ui->lesson->Enters("Landing");
  co_await Seconds(0.5);
  co_await ui->ShowGoalFinish();
}

// Who ran on while he learnt to jump is there already.
Routine WalkOn(Ref<GuiderUI> ui) {
  ui->lesson->PointAt("Gate");
  ui->lesson->Pitch(-30);
  co_await ui->lesson->Enters("Lane");
  co_await ui->ShowGoalFinish();
}

Routine Jump(Ref<GuiderUI> ui) {
  constexpr int Jumps = 5;
  co_await ui->lesson->Does(Jumps);
  co_await ui->ShowGoalFinish("跳得好");
}

// What she speaks of is there already, and he looks at it.
void Face(const char* node, Vec3 middle) {
  // A map without the node just leaves him facing as he was.
  const Ref<SceneObject> seen = Lesson::Node(node);
  if (!seen) return;
  seen->SetActive(true);
  const Vec3 way = seen->ToWorld(middle) - Me().Position();
  // The height is dropped, so he turns about the vertical only and doesn't tilt towards something
  // higher or lower.
  Me().Object().SetRotation(LookRotation({way.x, 0, way.z}));
}
void ColourVortex(const char* name) {
  if (const Ref<SceneObject> vortex = Lesson::Node(name))
    vortex->GetOrAdd<SetPaticleColor>()->SetWillColor(GameCache::RoomInfo->LeftColor.ToColor());
}
void ShowVortex(GuiderUI&) {
  ColourVortex("Vortex");
  Face("Vortex", {0, 0, 0});
}
void ShowFrame(GuiderUI& ui) {
  constexpr float Far = 14;  // who ran on needs an arrow
  const Ref<SceneObject> frame = Lesson::Node("Frame");
  // Measured to a point given in the frame's own coordinates. From 20 away he gets the arrow, from
  // 10 the frame is merely shown; a missing frame counts as near.
  const bool isFar = frame && glm::distance(frame->ToWorld({2.5f, -8, -4}), Me().Position()) > Far;
  isFar ? ui.lesson->PointAt("Frame") : ui.lesson->Show("Frame");
  ui.lesson->Pitch(-25);
  Face("Frame/Points", {2.5f, 0, -4});
}
void ShowTargets(GuiderUI& ui) {
  ui.lesson->Pitch(-12);
  Face("Targets", {4, 0, 6});
}
void ShowSky(GuiderUI&) { Face("Sky", {-3.4f, 0, 29.9f}); }

Routine Paint(Ref<GuiderUI> ui) {
  // FirstFight hides the whole screen at the start, so the fire control has to be shown before he
  // can paint.
  FightingUI::Instance->UIFight->Show();
  co_await ui->lesson->Paints("Frame/Points");
  co_await Seconds(1);
  co_await ui->ShowGoalFinish();
}

Routine GuiderShoot(Ref<GuiderUI> ui) {
  ui->lesson->Pulse(FightingUI::Instance->UIFight);
  co_await ui->lesson->Beats("Targets", 1);
  co_await ui->ShowGoalFinish();
}
Routine Throw(Ref<GuiderUI> ui) {
  co_await ui->lesson->Bombs("Targets");
  ui->HideHint();
}
Routine BeatAll(Ref<GuiderUI> ui) {
  co_await ui->lesson->Beats("Targets", 0);
  co_await ui->ShowGoalFinish();
}

// The fight shows and hides the gauge itself.
void ShowInkGauge(bool shown) {
  if (PotUI::Instance) PotUI::Instance->Object().GetOrAdd<Group>()->SetAlpha(shown ? 1 : 0);
}

// Too little ink for any shot, until he has been in it.
Routine Dive(Ref<GuiderUI> ui) {
  FightingUI& screen = *FightingUI::Instance;
  screen.UIBomb->Hide();
  screen.UIJump->Hide();
  Me().PlayerInfo->Ink.Cur = 0;
  // KeepInk, while it runs, copies Max into Cur in every frame. Lowering Max as well keeps the ink
  // at 1 or less even then.
  Me().PlayerInfo->Ink.Max = 1;
  co_await ui->lesson->Becomes(SelfMode::墨鱼);
  ui->HideHint();
  co_await Seconds(1.5);
  ShowInkGauge(false);
  PropertyUtil& ink = Me().PlayerInfo->Ink;
  // Max was overwritten above, so the full amount comes from BeginMax.
  ink.Cur = ink.Max = ink.BeginMax;
  co_await ui->ShowGoalFinish("新手完成");
}

// He swims by himself, and sees how fast that is.
Routine Swim(Ref<GuiderUI> ui) {
  constexpr double Longest = 12;
  FightingUI& screen = *FightingUI::Instance;
  screen.HideAllUI();
  Me().rpcPlayerManager->ChangeToCuttle(true);
  co_await Seconds(0.5);
  // One limit for both places together: if the first takes 9 seconds, 3 are left for the second. A
  // blocked way thus can't hold up the lesson.
  const double latest = Time::Now() + Longest;
  screen.MoveForward();
  for (const char* const name : {"BeforeWall", "WallFoot"})
    for (const Ref<SceneObject> place = Lesson::Node(name); place && Time::Now() < latest; co_await NextFrame()) {
      const Vec3 way = place->Position() - Me().Position();
      // Only the distance along the ground counts, so a place at another height can still be
      // reached. Leaving here also spares LookRotation a direction of no length.
      if (glm::length(Vec3(way.x, 0, way.z)) < 1) break;
      // Turned anew in each frame, because MoveForward only keeps him going and doesn't steer.
      Me().Object().SetRotation(LookRotation({way.x, 0, way.z}));
    }
  // Reached whether he arrived or time ran out; without it he would keep running into the next
  // step.
  FightingUI::Instance->MoveForwardStop();
}

Routine Rise(Ref<GuiderUI>) {
  Me().rpcPlayerManager->ChangeToHuman(true);
  co_await Seconds(1);
}

Routine Ultimate(Ref<GuiderUI> ui) {
  constexpr double Seen = 2;
  ui->lesson->Pulse(FightingUI::Instance->UISkill);
  co_await ui->lesson->UsesUltimate();
  ui->HideHint();
  co_await Seconds(Seen);
}

Routine ShowWayOut(Ref<GuiderUI> ui) {
  constexpr double ToRead = 3.5;
  const Ref<UIWrapper> menu = (*FightingUI::Instance->Window())["Set"];
  ui->ShowHint(menu->Object(), "点这里打开菜单", "按 {Menu} 键打开菜单");
  ui->lesson->Pulse(menu);
  co_await Seconds(ToRead);
  ui->HideHint();
  // If he never opened the menu, there is no instance and the step ends right after the hint.
  co_await Until([] { return !FightMenuUI::Instance; });  // he has opened it, and looks
}

// Up to the vortex above the wall, which takes him along.
Routine LookUp(Ref<GuiderUI> ui) {
  const Scope step;
  HideHintOnceHeTurns(step, ui);
  FightingUI::Instance->UIRightJoy->Show();
  ui->lesson->Show("Sky");
  co_await ui->lesson->Aims("Sky/Target", false);
  co_await ui->ShowGoalFinish();
}

// As an ink-fish, straight to a place.
Routine Glide(const char* name, float pitch) {
  constexpr float Lasts = 1;
  const Ref<SceneObject> place = Lesson::Node(name);
  if (!place) co_return;
  // Only the ink-fish's model is tilted: -90 sets it upright for the climb, 0 lays it flat again.
  Me().appendObjectController->cuttlefishObject->SetLocalEuler({pitch, 0, 0});
  Tween::Move(Me().Object(), place->Position(), Lasts);
  // The tween runs by itself, so the routine waits just as long before the next glide may begin.
  co_await Seconds(Lasts);
}

Routine Leave(Ref<GuiderUI> ui) {
  constexpr float Upright = -90;
  FightingUI::Instance->HideAllUI();
  ShowInkGauge(false);
  ColourVortex("Top");
  ui->lesson->Show("Top");
  // Asked again in each frame until the state really is Fish, since the glides that follow move
  // him in that shape.
  for (; Me().rpcPlayerManager->SelfCurrentState() != CurrentState::Fish; co_await NextFrame())
    Me().rpcPlayerManager->ChangeToCuttle(true);
  Me().Object().SetEulerDegrees(Vec3(0));
  // The fly controller stands still while the tweens move him, and is released before Fly needs
  // it.
  Me().flyController->SetMoving(false);
  co_await Glide("WallTop", Upright);
  ui->lesson->Pitch(-20);
  co_await Glide("Top", 0);
  Me().flyController->SetMoving(true);
  if (GameCache::GameUserInfo->roleInfo->name.empty()) {
    ChangeNameUI::Show();
    // There is no way on without a name; a player who already has one skips this part.
    co_await Until([] { return !GameCache::GameUserInfo->roleInfo->name.empty(); });
    ServerAPI::SendGuideStep(GuideStep::取完名字);
  }
  if (const Ref<SceneObject> city = Lesson::Node("City")) Me().flyController->Fly(city->Position());
  co_await Seconds(2);
  Debuger::Log("Flytocity ~~~over");
  NewGuiderUI::FightFirst();
  // Without this wait FirstFight would go on to the next row before the scene has changed.
  co_await Seconds(60);  // the change of scene ends the lesson
}

// What a row of the table does beyond its texts. Without a `before` the speech begins with the
// scene as it is.
struct Script {
  int number;
  Routine (*run)(Ref<GuiderUI>);
  void (*before)(GuiderUI&) = nullptr;  // she speaks
  bool isChapter = false;               // who closed the window later on begins here
};
// Found by number, so the order here is free and the table alone decides the sequence. Numbers
// that aren't listed go to Guider::Call.
constexpr Script Scripts[] = {{1013, Aim, nullptr, true},
                              {1014, Walk, ShowVortex, true},
                              {1015, LookUp, ShowSky, true},
                              {1016, GuiderShoot, ShowTargets},
                              {1017, Dive},
                              {1018, BeatAll},
                              {1019, Swim},
                              {1021, Leave},
                              {1022, WalkOn},
                              {1023, Rise},
                              {1024, Paint, ShowFrame, true},
                              {1025, Jump},
                              {1026, Throw},
                              {1028, Ultimate},
                              {1029, ShowWayOut}};

// The table's texts may say "null" for nothing.
bool Has(const std::string& text) { return !text.empty() && text != "null"; }

void ShowRewards(GuiderUI& ui) {
  // Called at each change of mail, also while there is none yet. Only the first mail's items are
  // shown.
  if (GameCache::MaiList.empty()) return;
  const SexRewards rewards = ReadRewards({"items", GameCache::MaiList.front()["items"].String()}, {.lenient = true});
  ui.View->Present->SetActive(true);
  FillRewards(ui.View->Rewards, Role::Sex() == 1 ? rewards.man : rewards.woman);
}

// A chapter's step, and where he stood.
void SetBookmark(int step) {
  const Vec3 place = Me().Position();
  // For example "10005 3.5 0 12.25"; GoOn expects these four parts, divided by single spaces.
  NewGuiderUI::SetBookmark(Format("{} {} {} {}", step, place.x, place.y, place.z));
}

// Back to where he was, with all that he knows by then. Gives the step.
int GoOn(GuiderUI& ui, int first) {
  const std::string bookmark = NewGuiderUI::Bookmark();
  const auto parts = Split(bookmark, " ");
  const int begins = ToInt(parts[0]);
  // Starts from the beginning when the bookmark is incomplete, lies no further than the first step
  // or names a row that the table no longer has.
  if (parts.size() < 4 || begins <= first || !GameCache::NewerGuiderDatas.Find(begins)) return first;
  // Resuming at 10005 brings in the controls of 10001 to 10004, which he would otherwise lack.
  // Gaps in the table are passed over.
  for (int id = first; id < begins; ++id)
    if (const NewerGuiderData* const known = GameCache::NewerGuiderDatas.Find(id)) ui.BringIn(known->ComponentName);
  ui.HideHint();
  Me().mCharactrerController->Teleport({ToFloat(parts[1]), ToFloat(parts[2]), ToFloat(parts[3])});
  return begins;
}

// Nobody runs dry before he has learnt what helps.
Routine KeepInk() {
  // Has no end of its own and looks the player up in each frame, so it copes with his not being
  // there yet.
  for (;; co_await NextFrame())
    if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
      own->PlayerInfo->Ink.Cur = own->PlayerInfo->Ink.Max;
}

}  // namespace

Routine Courses::FirstFight(Ref<GuiderUI> ui) {
  constexpr int First = 10001, Mails = 1;
  // Registered before the mails are asked for, so that the answer finds its listener.
  GameDelegateMgr::RegMailChange(*ui, [ui](const Json&) { ShowRewards(*ui); });
  ServerAPI::MailOp(Mails, -1);
  ServerAPI::SendGuideStep(GuideStep::开始操作引导);
  FightingUI::Instance->HideAllUI();
  Running ink = ui->Run(KeepInk());
  const int begins = GoOn(*ui, First);
  // The first id without a row ends the lesson, so the ids must follow each other without gaps:
  // with 10020 missing, 10019 is the last step.
  for (int id = begins; GameCache::NewerGuiderDatas.Find(id); ++id) {
    const NewerGuiderData step = *GameCache::NewerGuiderDatas.Find(id);  // the tables may be loaded anew meanwhile
    const auto script = std::ranges::find(Scripts, ToInt(step.ScriptName), &Script::number);
    const bool isKnown = script != std::end(Scripts);
    // A script unknown here is only called, not waited for; the step then lasts as long as its
    // speech or picture.
    if (!isKnown && Has(step.ScriptName)) Guider::Call(ToInt(step.ScriptName));
    // Set before anything is waited for, so whoever leaves during the speech comes back to this
    // chapter.
    if (isKnown && script->isChapter) SetBookmark(id);
    if (isKnown && script->before) script->before(*ui);
    // Greets only on the first step after a resumption. It is put before the speech, so a step
    // without Detail doesn't show it.
    const std::string greeting = id == begins && id != First ? "欢迎回来，我们接着练！" : "";
    const bool asks = Has(step.Detail);
    if (asks) {
      co_await ui->ShowChooseUI(greeting + step.Detail);
      ShowInkGauge(true);
    }
    FightingUI::Instance->MoveToScreen();
    // The control comes after the speech that explains it.
    if (asks) ui->BringIn(step.ComponentName);
    if (step.ComponentName == "ChangeButton") ink.Stop();
    ui->ChangeTaskUI(step.Name, Has(step.Desc) ? step.Desc : "");
    if (Has(step.GuiderPic)) {
      const Running picture = ui->Run(ui->ShowGuiderPic(step.GuiderPic));
      // With a speech, the picture plays beside the task. Without one, the task waits until the
      // picture is done.
      if (!asks) co_await Until([picture] { return picture.Done(); });
    }
    if (isKnown) co_await script->run(ui);
    // Follows every step, scripted or not, so that nothing the lesson set up for it lasts into the
    // next.
    ui->lesson->EndStep();
    ui->View->GuiderPic->SetActive(false);  // who did it needn't look at it any more
  }
  Debuger::Log("新手结束");
}
