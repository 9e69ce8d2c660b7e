/*
 * Shows one row of the guide table on a card, and each frame keeps a mark over a target and a
 * finger on a button. Show hands over target and button first and then picks the row, while Hide
 * closes the window only if its row is still the current one. OnLateFrame also closes it once the
 * fight or the level stops running.
 */
#include "modes/PVEGuideUI.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/TableUtil.h"
#include "data/TextRows.h"
#include "engine/assets/bundle.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/BeKilledInfor.h"
#include "modes/LevelController.h"
#include "ui/UIService.h"

static const RegisterComponent<PVEGuideView> view;

static std::optional<PVEGuide> RowOf(int guide) {
  if (const auto& data = GameCache::DataAssetBundle)
    for (PVEGuide& row : TableUtil::ReadTableOfRS<PVEGuide>(data->Text("PVEGuide")))
      if (row.ID == guide) return std::move(row);
  return {};
}

void PVEGuideUI::Show(int guideID, Ref<SceneObject> target, Ref<UIWrapper> button) {
  Open("pveguideui",
       [=](PVEGuideUI& window) {
         window.AimTarget = target;
         window.pressed = button;
         window.SetCurrentGuide(guideID);
       },
       {.once = true});
}

void PVEGuideUI::Hide(int guideID) {
  if (Instance && Instance->GuideID == guideID) Instance->Close();
}

void PVEGuideUI::SetCurrentGuide(int guideID) {
  constexpr float Above = 200, Comes = 0.3f;
  // The same row again leaves the card as it is, while Show has already replaced target and
  // button.
  if (std::exchange(GuideID, guideID) == guideID) return;
  const std::optional<PVEGuide> row = RowOf(guideID);
  if (!row) return Close();
  View->Infor->Set(row->Dec);
  const ArtResource* const icon = row->Icon ? GameCache::ArtResource.Find(row->Icon) : nullptr;
  View->IconBG->SetActive(icon);
  if (icon) View->Icon->SetSprite(UIService::GetUISprite(icon->Url));
  // Kept from the first time: another row might start while the card still slides, and its place
  // then would be wrong.
  if (!home) home = View->BG->GetRect()->AnchoredPosition();
  Tween::MoveAnchored(*View->BG, *home, Comes).From(Vec3(*home + Vec2(0, Above), 0)).Ease(OutBack);
}

// At the edge of the screen when what it stands for is beside it.
void PVEGuideUI::OnLateFrame() {
  constexpr float Above = 2;
  const Ref<LevelController> level = LevelController::Instance;
  if (!ScenesManager::IsGameRun() || (level && level->state != LevelController::State::Runs)) return Close();
  View->BG->SetActive(!BeKilledInfor::Instance);  // which takes its place
  const Ref<Camera> camera = Camera::Main();
  View->Aim->SetActive(AimTarget && camera);
  if (AimTarget && camera) {
    const Vec3 point = camera->WorldToScreen(AimTarget->Position() + Up * Above);
    Vec2 place = Interface::ToUnits(Vec2(point));
    const Vec2 half = Vec2(Object().GetRect()->Size()) / 2.0f;
    // A point behind the camera comes out mirrored, so x is turned and y goes to the lower edge.
    // With a half size of 960 by 540, x = 300 becomes (-300, -540); a point in front at x = 1200
    // is clamped to 960.
    if (point.z < 0) place = {-place.x, -half.y};
    View->Aim->SetLocalPosition(Vec3(glm::clamp(place, -half, half), 0));
  }
  View->Finger->SetActive(pressed && pressed->Object().Active());
  if (pressed) View->Finger->SetPosition(pressed->Object().Position());
}
