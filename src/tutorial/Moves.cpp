// A run over walls and gaps: each stretch asks for one more of the moves that win fights.
#include "data/GameCache.h"
#include "data/TextRows.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/paint/QXFightRange.h"
#include "tutorial/Courses.h"
#include "tutorial/Guider.h"
#include "tutorial/GuiderResult.h"

namespace {

// Ink on the wall ahead tells that one can swim there.
void ShowWayUp() {
  // A throwaway object lends the shots their direction and is gone once both are drawn. The places
  // are fixed numbers, not nodes like the marks, so they have to be changed here when the wall
  // moves.
  const Ref<SceneObject> shot = SceneObject::Make("Shot");
  shot->SetRotation(LookRotation({-1, 0, -0.1f}));
  for (const float height : {2.2f, 3.2f}) QXFightRange::DrawWithBulletInfo(*shot, {-7.6f, height, 57.4f}, Right);
  shot->Destroy();
}

// One stretch of the run, as Take reads it. A row with neither area, targets nor stands waits for
// the ultimate, so any other new row needs one of those three. `count` has an effect only together
// with targets.
struct Step {
  const char *title, *words;
  const char* control;          // that comes in, or is pulsed when it is there already
  int hint;                     // on the screen's place of that control, for thumbs; 0: none
  const char* area;             // to reach, or
  const char* targets;          // to hit
  const char* mark;             // shown meanwhile
  const char* count = nullptr;  // of targets
  bool stands = false;          // out of the ink again
  void (*prepare)() = nullptr;
};
// Played from top to bottom. The 6 in the puppets' count is plain text, while the number to beat
// is however many targets the map has below GuiderCover: change both together.
constexpr Step Steps[] = {
    {"练习射击", "打爆四个气球", "FightButton", 1004, nullptr, "GuiderShoot", nullptr},
    {"移动", "跑到发光的标记处", "LeftJoy2", 1002, "GuiderMove", nullptr, "GuiderMove"},
    {"转动视角", "转身，跑下斜坡", "RightJoyImage", 1003, "GuiderRotate", nullptr, "GuiderRotate"},
    {"再转一次", "标记在你的侧面", nullptr, 0, "GuiderRotate1", nullptr, "GuiderRotate1"},
    {"变成墨鱼", "在自己的墨水里潜行到墙边", "ChangeButton", 1005, "GuiderMoyu", nullptr, "GuiderMoyu", nullptr, false,
     ShowWayUp},
    {"游上墙壁", "先把墙涂满，再变成墨鱼往上游", nullptr, 1006, "GuiderMoyuWall", nullptr, "GuiderMoyuWall"},
    {"跳跃", "跳上平台", "JumpButton", 1007, "GuiderJump", nullptr, "GuiderJump"},
    {"墨鱼跳跃", "变成墨鱼，助跑跳过障碍", nullptr, 0, "GuiderMoyuJump", nullptr, "GuiderMoyuJump"},
    {"潜行穿越", "墨鱼形态不容易被发现，悄悄过去", nullptr, 0, "GuiderAcross", nullptr, "GuiderAcross"},
    {"变回人形", "浮出墨水，站起来准备战斗", "ChangeButton", 0, nullptr, nullptr, nullptr, nullptr, true},
    {"击败木偶", "消灭六个木偶", nullptr, 0, nullptr, "GuiderCover", nullptr, "击败木偶：{}/6"},
    {"扔手雷", "躲在墙后的木偶，用手雷对付", "BombButton", 1008, nullptr, "GuiderThrow", nullptr},
    {"使用大招", "能量满了！放出你的大招", "SkillButton", 1009, nullptr, nullptr, nullptr},
    {"飞向终点", "爬上两堵墙，到最高处去", nullptr, 0, "GuiderUp", nullptr, "GuiderUp"},
};

// For thumbs the screen darkens but for the new control, until it is touched.
Routine PointOut(Ref<GuiderUI> ui, int hint, Ref<SceneObject> control) {
  const GuiderData* const row = GameCache::GuiderDatas.Find(hint);
  // With a mouse, or without a row for the hint, the step goes straight on.
  if (!row || Mouse::Exists()) co_return;
  ui->HideHint();
  const auto seen = std::make_shared<bool>(false);
  // How it ended makes no difference here; the lesson goes on either way.
  Guider::Show(*row, control, [seen](Guider::End) { *seen = true; });
  co_await Until([seen] { return *seen; });
}

// `step` is a reference kept across waits, so it must point to something lasting, as Steps is, and
// not to a temporary.
Routine Take(Ref<GuiderUI> ui, const Step& step) {
  // True for 使用大招, which has just a control and a hint.
  const bool takesSkill = !step.area && !step.targets && !step.stands;
  ui->ChangeTaskUI(step.title, step.words);
  const Ref<SceneObject> control = step.control ? ui->BringIn(step.control) : nullptr;
  co_await PointOut(ui, step.hint, control);
  // Once more, since PointOut may have hidden the hint; the first call was needed to get the place
  // it points at.
  if (step.control) ui->BringIn(step.control);
  if (step.mark) ui->lesson->PointAt(step.mark);
  if (step.prepare) step.prepare();
  if (step.area) co_await ui->lesson->Enters(step.area);
  // 0 asks for all of them. The callback comes at once with 0 and then at each change, so 击败木偶：0/6
  // is there from the start.
  if (step.targets)
    co_await ui->lesson->Beats(step.targets, 0, [=](size_t beaten) {
      if (step.count) ui->ChangeTaskUI(step.title, step.words, Format(step.count, beaten));
    });
  if (step.stands) co_await ui->lesson->Becomes(SelfMode::人形);
  if (takesSkill) co_await ui->lesson->UsesUltimate();
  // Clears mark, arrow and hand before the next row puts up its own.
  ui->lesson->EndStep();
  ui->HideHint();
}

}  // namespace

Routine Courses::Moves(Ref<GuiderUI> ui) {
  // Starts with a bare screen, so that controls appear with the step that teaches them.
  FightingUI::Instance->HideAllUI();
  constexpr double Page = 3;  // seconds
  constexpr float Plenty = 1000000;
  PropertyUtil& ink = GameCache::MainPlayer()->PlayerInfo->Ink;
  // Max goes up along with Cur, so that the tank still counts as full.
  ink.Cur = ink.Max = Plenty;
  co_await ui->ShowChooseUI("准备好了吗？训练跑道就在前面！", Page);
  co_await ui->ShowChooseUI("在前往“vada”的路上，让我们来告诉你一些时下最流行的招式。", Page);
  for (const Step& step : Steps) co_await Take(ui, step);
  FightingUI::Instance->HideAllUI();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // A map without that node ends the run without a flight.
  if (const Ref<SceneObject> end = Lesson::Node("GuiderFinally")) {
    own->flyController->SetEnabled(true);
    own->flyController->Fly(end->Position());
  }
  co_await ui->ShowGoalFinish("全部完成");
  // Ends too if the fighter goes away meanwhile.
  co_await Until([own] { return !own || !own->flyController->IsFly; });  // it has the camera
  const auto seen = std::make_shared<bool>(false);
  // The course isn't over until the result window reports back.
  GuiderResult::Show([seen] { *seen = true; });
  co_await Until([seen] { return *seen; });
}
