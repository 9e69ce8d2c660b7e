/*
 * Turns who fires and what a ray hit into the data of one stamp of ink. A painter takes its ink,
 * side and seat from a fighter or from the number of a monster. A hit finds its place by weighing
 * the second texture coordinates at the corners of the triangle it struck.
 * DetaiBeginWithRaycastHit joins both, and gives nothing when GetUV finds no place.
 */
#include "fight/paint/RayVerts.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "engine/render/mesh.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"

// A fighter without room data gets seat 0.
Painter::Painter(PlayerInfo& fighter)
    : ink(QXFight::InkOf(fighter)),
      friendly(fighter.IsMainPlayerFriendly),
      seat(GameCache::IsMonster(fighter.UserId) ? Monster
           : fighter.ORoomUserInfo              ? fighter.ORoomUserInfo->Loc()
                                                : 0),
      rayPlayerInfo(fighter) {}

Painter Painter::OtherSide() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Without a main player the painter is a default one: not friendly, and with seat 0 instead of
  // Monster.
  if (!own) return {};
  const PlayerInfo& info = *own->PlayerInfo;
  return {info.OtherPaintColor.isNonColor() ? info.OtherColor : info.OtherPaintColor, false};
}

Painter Painter::OfMonster(int monsterId) {
  const int seat = QXFight::SeatOfTower(monsterId);
  // -1 means that the monster has no seat of a tower. Otherwise parity picks the ink: seat 3 takes
  // InkOf(0), seat 4 takes InkOf(1). The painter's own seat stays Monster and its fighter empty.
  if (seat == -1) return OtherSide();
  return {QXFight::InkOf(seat % 2 ? 0 : 1), QXFight::IsFriendlyMonster(monsterId)};
}

std::optional<RayVerts> UVToolsController::DetaiBeginWithRaycastHit(const Hit& hit, const Painter& painter, int round,
                                                                    float reach, float score) {
  const std::optional<Vec2> place = UVTools::GetUV(hit);
  if (!place) return {};
  return RayVerts{.rayGameObject = hit.Object(),
                  .rayHitCoord = *place,
                  .rayHitPoint = hit.point,
                  .rayHitColor = painter.ink,
                  .round = round,
                  .reach = reach,
                  .InkScorePlus = score,
                  .local = painter.seat,
                  .pInfo = painter.rayPlayerInfo};
}

std::optional<Vec2> UVTools::GetUV(const Hit& hit) {
  const auto* const collider = dynamic_cast<const MeshCollider*>(hit.collider);
  if (!collider || hit.triangle < 0) return {};
  const Mesh& mesh = *collider->mesh;
  // The corners index both lists, so the mesh needs one second coordinate for each position.
  if (mesh.uv2.size() != mesh.positions.size()) return {};
  const uint32_t* const corners = &mesh.indices[static_cast<size_t>(hit.triangle) * 3];
  // Mesh positions know nothing of the collider's offset, so it is taken off before the two are
  // compared.
  const Vec3 point = collider->Object().ToLocal(hit.point) - collider->centre;
  // Unfold gives all corners of a face that looks down the same coordinate, which is how such a
  // triangle is known here.
  if (mesh.uv2[corners[0]] == mesh.uv2[corners[1]]) return {};  // has no place in it
  float m, n;
  GetMAndN(mesh.positions[corners[0]], mesh.positions[corners[1]], mesh.positions[corners[2]], point, m, n);
  const Vec2 first = mesh.uv2[corners[0]];
  return first + m * (mesh.uv2[corners[2]] - first) + n * (mesh.uv2[corners[1]] - first);
}

void UVTools::GetMAndN(Vec3 vp1, Vec3 vp2, Vec3 vp3, Vec3 vp0, float& fm, float& fn) {
  const Vec3 third = vp3 - vp1, second = vp2 - vp1, point = vp0 - vp1;
  const float d00 = glm::dot(third, third), d01 = glm::dot(third, second), d02 = glm::dot(third, point),
              d11 = glm::dot(second, second), d12 = glm::dot(second, point);
  // Corners (0,0,0), (0,2,0), (4,0,0) and point (1,1,0) give d00 16, d11 4, d01 0, d02 4 and d12
  // 2. The area is 64, so fm is 16/64 = 0.25 and fn is 32/64 = 0.5.
  const float area = d00 * d11 - d01 * d01;
  fm = area == 0 ? 0 : (d02 * d11 - d01 * d12) / area;
  fn = area == 0 ? 0 : (d00 * d12 - d01 * d02) / area;
}
