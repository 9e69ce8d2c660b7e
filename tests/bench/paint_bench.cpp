// What painting costs in a frame: eight fighters fire ten shots a second each on a map of 50,000 triangles, and its ink
// is shown. Prints the mean and the worst frame in milliseconds, with everything that the engine does in it.
#include <cstdio>

#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/assets/bundle.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/BulletInfo.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFightRange.h"

namespace {

// At thirty frames a second, one shot in three frames is ten a second for each fighter. 3000
// frames make 8000 shots.
constexpr int Fighters = 8, Frames = 3000, FramesPerShot = 3;

// 158 by 158 squares of two triangles each make 49,928.
void MakeMap() {
  const auto mesh = Mesh::Plane({100, 100}, 158);
  // The hills stay within 1.5 m of height 0, where main's rays, from 5 down to -5, reach them. The
  // normals are computed afterwards, as the points have moved.
  for (Vec3& point : mesh->positions) point.y = 1.5f * std::sin(point.x * 0.2f) * std::cos(point.z * 0.17f);
  mesh->ComputeNormals();
  mesh->uv2 = mesh->uv;
  const Ref<SceneObject> map = SceneObject::Make("map");
  map->SetLayer(SettingUtil::floorObjectLayer);
  map->Add<MeshVisual>()->mesh = mesh;
  map->Add<MeshCollider>()->SetMesh(mesh);
  map->Add<PaintColorController>();
}

void MakeFighters() {
  for (int i = 0; i < Fighters; ++i) {
    const Ref<PlayerControllerManager> fighter = SceneObject::Make("fighter")->Add<PlayerControllerManager>();
    fighter->PlayerInfo = std::make_shared<PlayerInfo>();
    fighter->PlayerInfo->SetUserId(i);
    // Green and red alternate, so shots also paint over ink of the other colour.
    fighter->PlayerInfo->SelfPaintColor = i % 2 ? PlayerInfo::RedPaintColor : PlayerInfo::GreenPaintColor;
    GameCache::AddPlayerDic(fighter);
    if (i == 0) GameCache::SetMainPlayer(fighter);
  }
}

}  // namespace

int main() {
  Engine::Start({.drawing = false, .title = ""});
  // The bundle and the row for 130001 must be there before the first shot, since the skill names
  // its splash by that number.
  GameCache::PaintTexturesAssetBundle = Bundle::Open(SHIPPED_FOLDER "/UI/PaintTextures.rs");
  GameCache::ArtResource.Add({.ID = 130001, .Url = "splat_round"});
  MakeMap();
  MakeFighters();
  Skill skill;
  skill.DyeingIMGID = 130001;
  skill.DyeingScale = 0.55f;
  BulletInfo bullet;
  bullet.SkillInfo = &skill;
  bullet.AttackRace = Race::人;
  const Ref<SceneObject> shot = SceneObject::Make("shot");

  std::minstd_rand random(7);
  // The plane reaches 50 m each way from its middle, so shots land at least 2 m inside its edges.
  std::uniform_real_distribution<float> anywhere(-48, 48);
  double total = 0, worst = 0, shots = 0;
  for (int frame = 0; frame < Frames; ++frame) {
    const auto start = std::chrono::steady_clock::now();
    // Frames 0, 1 and 2 serve fighters 0 3 6, 1 4 7 and 2 5: the shots are spread over the frames
    // rather than falling into one.
    for (int fighter = frame % FramesPerShot; fighter < Fighters; fighter += FramesPerShot, ++shots) {
      const Hit hit = Physics::Ray({anywhere(random), 5, anywhere(random)}, -Up, 10, SettingUtil::floorRayLayer);
      shot->SetPosition(hit.point);
      bullet.AttackUserID = fighter;
      QXFightRange::FightWithBulletInfo(bullet, *shot, hit.point, hit.normal);
    }
    Engine::Step();
    const double spent = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    total += spent;
    worst = std::max(worst, spent);
  }
  const std::vector<QxColor> ink = PaintColorController::Instance->Pictures()[0]->GetAllPiexl();
  const auto bare = std::count_if(ink.begin(), ink.end(), [](const QxColor& pixel) { return pixel.isNonColor(); });
  std::printf("%.0f shots, %.0f%% painted: %.3f ms a frame, %.3f the worst\n", shots,
              100 - 100 * static_cast<double>(bare) / static_cast<double>(ink.size()), total / Frames, worst);
  Engine::Stop();
  // A run that left no ink returns 1, so a script notices that nothing was painted.
  return bare == static_cast<ptrdiff_t>(ink.size());
}
