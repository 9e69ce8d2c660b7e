/*
 * Paints a picture with ink bombs, one target after the other. OnFrame or a tap calls ShootOnce,
 * which picks target and colour; ShootOne fetches a bomb effect and gives it a UIBombRun, which
 * flies it and calls back into Burst on landing. Burst shows the splash and starts a routine that
 * copies a random splat into texController. OnDisabled ends this: bombs that land afterwards paint
 * nothing.
 */
#include "fight/paint/LoadingUITextureController.h"

#include "core/Debuger.h"
#include "core/MathUtil.h"
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "ui/EffectRecoveryManager.h"

namespace {

const RegisterComponent<LoadingUITextureController> registered;

constexpr int createWidth = 960, createHeight = 540;
constexpr QxColor backGroud = ExtensionUtil::paintBlue;
constexpr QxColor qxColors[] = {ExtensionUtil::paintRed,          ExtensionUtil::paintVioletred,
                                ExtensionUtil::paintBlue,         ExtensionUtil::paintDarkviolet,
                                ExtensionUtil::paintLimegreen,    ExtensionUtil::paintOrange,
                                ExtensionUtil::paintyYellowgreen, ExtensionUtil::paintYellow};
constexpr float autoShootTime = 0.6f, bombFlyTime = 0.4f;  // seconds
constexpr int PixelsPerFrame = 5000;

}  // namespace

// Every pass over the targets has a colour of its own. The first one stands out from the background.
int LoadingUITextureController::RandomColorIndex() {
  // Leaves out 2, the paintBlue of the background, and 4. Later passes step through the whole of
  // qxColors and do reach both.
  constexpr int First[] = {0, 1, 3, 5, 6, 7};
  return First[Random::Range(0, static_cast<int>(std::size(First)))];
}

void LoadingUITextureController::OnStarted() {
  isPainting = true;
  sourceImage->SetTexture(texController.InitWithRect(createWidth, createHeight, backGroud));
  Object().GetOrAdd<Button>()->clicked.Add(*this, [this] {
    Debuger::Log("   onClick   ");
    ShootOnce();
  });
  currentColorIndex = static_cast<size_t>(RandomColorIndex());
}

void LoadingUITextureController::OnDisabled() {
  // Burst looks at this flag before it starts a routine, so no new splat begins in the closed
  // scope.
  isPainting = false;
  paints.Close();
}

void LoadingUITextureController::OnFrame() {
  if (!isCloudUpdate) return;
  // ShootOnce resets the timer for taps too, so a tap puts off the next automatic shot.
  if (lastShoopAddTime >= autoShootTime) ShootOnce();
  lastShoopAddTime += Time::Delta();
}

void LoadingUITextureController::IsCouldShow(bool isCloudShow) { isCloudUpdate = isCloudShow; }

void LoadingUITextureController::ShootOnce() {
  // With 3 targets, shots go to 0, 1 and 2; the fourth call starts again at 0 with the next
  // colour. Colour 7 is followed by 0.
  if (currentIndex >= vPosArray.size()) {
    currentIndex = 0;
    currentColorIndex = (currentColorIndex + 1) % std::size(qxColors);
  }
  if (vPosArray.empty()) return;
  ShootOne(currentIndex++, qxColors[currentColorIndex]);
  lastShoopAddTime = 0;
}

void LoadingUITextureController::ShootOne(size_t index, const QxColor& colour) {
  const Ref<SceneObject> bomb = EffectRecoveryManager::GetEffectGameObject("Bombqiqiu", colour.ToColor());
  // Without an effect this target is passed over, as ShootOnce has already moved the index on.
  if (!bomb) return;
  // First put under the start to take its position, then moved under the picture with its world
  // place kept, so that it sets off from there.
  bomb->SetParent(startShootTran, Keep::Local);
  bomb->SetLocalPosition(Vec3(0));
  bomb->SetLocalScale(1);
  bomb->SetParent(Object(), Keep::World);
  bomb->SetLayerBelow(SettingUtil::uiLayer);
  bomb->SetActive(true);
  // The speed is worked out from where the bomb stands, so it has to be in place by now. Burst
  // looks the target up again by index, so vPosArray must not shrink during a flight.
  bomb->GetOrAdd<UIBombRun>()->OnInitWithPosition(Object().ToWorld(vPosArray[index]), this, bombFlyTime,
                                                  [=, this] { Burst(bomb->Position(), index, colour); });
}

void LoadingUITextureController::Burst(const Vec3& place, size_t index, const QxColor& colour) {
  if (const auto burst = EffectRecoveryManager::GetEffectGameObject("BoOm shuiqi qiu", colour.ToColor())) {
    burst->SetParent(Object(), Keep::Local);
    burst->SetLocalScale(1);
    burst->SetPosition(place);
    burst->SetLayerBelow(SettingUtil::uiLayer);
    burst->SetActive(true);
  }
  const Vec3& target = vPosArray[index];
  // Targets count from the centre with y upwards, pixels from the top left: (100, 50) becomes (480
  // + 100, 270 - 50) = (580, 220).
  if (isPainting)
    StartRoutine(paints, HitOnePointWithWait({createWidth / 2 + target.x, createHeight / 2 - target.y}, colour));
}

// A splat shows at once when all of it is there. The last column and the top row keep the background.
Routine LoadingUITextureController::HitOnePointWithWait(Vec2 point, QxColor colour) {
  if (willPaintTextureSource.empty()) co_return;
  const auto chosen = static_cast<size_t>(Random::Range(0, static_cast<int>(willPaintTextureSource.size())));
  const std::shared_ptr<Texture> splat = willPaintTextureSource[chosen]->texture;
  const int left = static_cast<int>(point.x) - splat->Width() / 2,
            top = static_cast<int>(point.y) - splat->Height() / 2;
  int painted = 0;
  // Clips the splat to columns 0 to 958 and rows 1 to 539. One that is 200 wide around x = 900
  // begins at 800 and stops before its own column 159.
  for (int x = std::max(0, -left); x < std::min(splat->Width(), createWidth - 1 - left); ++x) {
    for (int y = std::max(0, 1 - top); y < std::min(splat->Height(), createHeight - top); ++y) {
      // Only red and green mark the shape; a pixel with neither is a hole, whatever its blue or
      // alpha.
      if (const Colour there = splat->Pixel(x, y); there.r <= 0 && there.g <= 0) continue;
      texController.SetPiexl(left + x, top + y, colour);
      if (++painted % PixelsPerFrame == 0) co_await NextFrame();
    }
  }
  texController.ApplyTex();
}

void UIBombRun::OnInitWithPosition(const Vec3& vPos, Ref<LoadingUITextureController> owner, float runTime,
                                   std::function<void()> callBack) {
  loadingUITexController = owner;
  runCallBack = std::move(callBack);
  // runTime has to be above 0.
  vSpeed = (vPos - Position()) / runTime;
  left = runTime;
}

void UIBombRun::OnFrame() {
  // A landed bomb stays idle until OnInitWithPosition sets the time again.
  if (left <= 0) return;
  Object().SetPosition(Position() + vSpeed * Time::Delta());
  left -= Time::Delta();
  if (left > 0) return;
  // The callback uses the owner's members, so it runs only while the owner is there and enabled.
  // The bomb is given back either way.
  if (loadingUITexController && loadingUITexController->Enabled()) runCallBack();
  Get<RecoveryTime>()->WaitForRecoveryWithTime();
}
