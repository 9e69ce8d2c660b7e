#include "modes/LevelController.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "modes/PVEFightLose.h"

static const RegisterComponent<LevelController> registered;

void LevelController::OnEnabled() {
  ModeObject::OnEnabled();
  Instance = this;
}
void LevelController::OnDisabled() {
  ModeObject::OnDisabled();
  Instance = nullptr;
}

void LevelController::Begin() {
  constexpr int Lives = 3;
  FightingUI::Instance->InitPVEUI();
  FightingUI::Instance->SetReliveChange(Lives);
  GameCache::MainPlayer()->PlayerDie.Add(*this, [this](int) {
    FightingUI& screen = *FightingUI::Instance;
    if (state != State::Runs) return;
    screen.SetReliveChange(screen.ReliveChange() - 1);
    if (screen.ReliveChange() == 0) Run(Lose());
  });
}

void LevelController::EachFrame() { FightingUI::Instance->ShowPvEGoldCount(); }

std::optional<ModeObject::Standing> LevelController::Score() const {
  return Standing{state == State::Passed, state == State::Lost};
}

// In real time, so that it ends whatever happens to the game's.
Routine LevelController::OverAndGO() {
  constexpr float Slow = 0.1f;
  constexpr double Lasts = 0.5;
  Time::SetScale(Slow);
  co_await Until([end = Time::Real() + Lasts] { return Time::Real() >= end; });
  Time::SetScale(1);
  isOver = true;
}

void LevelController::Pass() {
  if (state != State::Runs) return;
  state = State::Passed;
  Run(OverAndGO());
}

Routine LevelController::Lose() {
  state = State::Lost;
  co_await Seconds(1);
  PVEFightLose::Show();
  co_await Seconds(PVEFightLose::Lasts);
  isOver = true;
}
