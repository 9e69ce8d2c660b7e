/*
 * Translates sides into layers, ray masks and ink colours, as seen from the local player. Two
 * notions of side are at work: the ray methods that take a caster read a flag stored in
 * PlayerInfo, while the methods that set layers compare groups at the moment of the call. Moving
 * effects carry their side in their layer, so SetEffectObjectLayer has to run before a mask is
 * asked for by that layer. The rest loads ink shapes and hands the painted pixels over for
 * counting. Nearly everything reads GameCache::RoomInfo, which must be set.
 */
#include "fight/paint/QXFight.h"

#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/render/texture.h"
#include "engine/scene/object.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/LiveInFightingInstance.h"
#include "fight/paint/PaintColorController.h"

using S = SettingUtil;

namespace {

// Without a main player, just a fighter that is itself marked as main counts as own.
bool IsOwnSide(const PlayerInfo& info) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return info.IsMain() || (own && own->PlayerInfo && own->PlayerInfo->Group == info.Group);
}

// Outside free-for-all modes, a layer other than friendlyEffLayer is treated as the enemy's, even
// one that belongs to no effect.
LayerMask ForEffect(int effectLayer, LayerMask friendly, LayerMask enemy) {
  return QXFight::IsFreeForAll() ? friendly | enemy : effectLayer == S::friendlyEffLayer ? friendly : enemy;
}

}  // namespace

bool QXFight::IsFreeForAll() {
  return GameCache::RoomInfo->IsDaLuanDouMode() || GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
}

QxColor QXFight::InkOf(int side) {
  const RoomInfo& room = *GameCache::RoomInfo;
  // The order here must match `channels` below: left paints in the red channel, right in green,
  // centre in blue.
  const QxColor real[] = {room.LeftColor, room.RightColor, room.CenterColor};
  constexpr QxColor channels[] = {PlayerInfo::RedPaintColor, PlayerInfo::GreenPaintColor, PlayerInfo::BluePaintColor};
  // The range test comes first because it guards both array reads; a side outside 0 to 2 gets a
  // default colour.
  return side < 0 || side > 2 ? QxColor() : IsFreeForAll() ? real[side] : channels[side];
}

QxColor QXFight::InkOf(const PlayerInfo& painter) {
  if (!painter.SelfPaintColor.isNonColor()) return painter.SelfPaintColor;
  if (IsFreeForAll()) return painter.SelfColor;
  const RoomInfo& room = *GameCache::RoomInfo;
  const QxColor sides[] = {room.LeftColor, room.RightColor, room.CenterColor};
  // The real colour is looked up among the room's three to find the side, and the side gives the
  // channel. If two sides shared a colour, the lower number would win. A colour that is none of
  // the three ends in the default colour below.
  for (int side = 0; side < 3; ++side)
    if (QxColor::isEsqualBetween(painter.SelfColor, sides[side])) return InkOf(side);
  return {};
}

bool QXFight::isFriend(const PlayerInfo& caster) { return caster.IsMainPlayerFriendly; }

LayerMask QXFight::willRayHarmLayer(const PlayerInfo& caster) {
  return isFriend(caster) ? S::enemyHarmRayLayer : S::friendHarmRayLayer;
}
LayerMask QXFight::willRayHarmLayerExt(const PlayerInfo& caster) {
  // This asks for brawls alone, not IsFreeForAll, so battle royale keeps the masks by side.
  return GameCache::RoomInfo->IsDaLuanDouMode() ? S::enemyHarmRayLayerExt : willRayHarmLayer(caster);
}
LayerMask QXFight::willRaySupplyPackageLayer(const PlayerInfo& caster) {
  // The reverse of willRayHarmLayer: a friendly caster gets the friends' mask.
  return isFriend(caster) ? S::friendHarmRayLayer : S::enemyHarmRayLayer;
}
LayerMask QXFight::willPaintRayLayer(const PlayerInfo& caster) { return willPaintRayLayer(isFriend(caster)); }
LayerMask QXFight::willPaintRayLayer(bool friendly) {
  return friendly ? S::paintEnemyPlayerAndFloorRayLayer : S::paintFriendlyPlayerAndFloorRayLayer;
}
LayerMask QXFight::willRayPlayerObject(const PlayerInfo& caster) {
  return isFriend(caster) ? S::rayEnemyPlayerLayer : S::rayfriendlyPlayerLayer;
}
int QXFight::willRayCuttleFishObject(const PlayerInfo& caster) {
  return isFriend(caster) ? S::enemyFishLayer : S::friendFishLayer;
}

LayerMask QXFight::WillRayForEffect(int effectLayer) {
  return ForEffect(effectLayer, S::friendEffectSimulationRayLayer, S::enemyEffectSimulationRayLayer);
}
LayerMask QXFight::WillRayForEffectNoFloor(int effectLayer) {
  return ForEffect(effectLayer, S::friendEffectNoFloorSimulationRayLayer, S::enemyEffectNoFloorSimulationRayLayer);
}
LayerMask QXFight::WillRayForSupplyPackageNoFloor(int effectLayer) {
  // The two masks are swapped on purpose compared with WillRayForEffectNoFloor, so that a package
  // finds the side it belongs to.
  return ForEffect(effectLayer, S::enemyEffectNoFloorSimulationRayLayer, S::friendEffectNoFloorSimulationRayLayer);
}
LayerMask QXFight::WillRayForBrush(int effectLayer) {
  return ForEffect(effectLayer, S::friendBrushSimulationRayLayer, S::enemyBrushSimulationRayLayer);
}

void QXFight::SetPlayerColliderLayer(SceneObject& collider, const PlayerInfo& owner) {
  collider.SetLayer(IsOwnSide(owner) ? S::friendCollider : S::enemyCollider);
}

void QXFight::SetPlayerObjectLayer(SceneObject& fighter, const PlayerInfo& owner) {
  const RoomInfo& room = *GameCache::RoomInfo;
  // In battle royale, while the room is in this state, all fighters get the friendly layer. Layers
  // are written once per call, so this has to be called again when the state or a group changes.
  const bool island = room.MFightStyle() == FightStyle::大逃杀 && room.state == RoomStatus::匹配成功进入房间;
  SetLayer(fighter, island || IsOwnSide(owner) ? S::friendPlayLayer : S::enemyPlayLayer);
}

void QXFight::SetCuttleFishObjectLayer(SceneObject& fish, const PlayerInfo& owner) {
  fish.SetLayer(IsOwnSide(owner) ? S::friendFishLayer : S::enemyFishLayer);
}

void QXFight::SetBaseObjectLayer(SceneObject& base, bool isFriendly) {
  base.SetLayer(isFriendly ? S::friendlyBaseObjectLayer : S::enemyBaseObjectLayer);
}

void QXFight::SetInsteadObjectLayer(SceneObject& object, int layer) { object.SetLayer(layer); }

void QXFight::SetLayer(SceneObject& root, int layer) {
  root.Walk(
      [layer](SceneObject& object) {
        // Effects and colliders have layers of their own that tell their side, and overwriting
        // them would hide them from the masks. Fish layers are not spared, so for a fish below the
        // same root SetCuttleFishObjectLayer has to come afterwards.
        const int now = object.Layer();
        if (now != S::effectObjectLayer && now != S::friendCollider && now != S::enemyCollider) object.SetLayer(layer);
        return true;
      },
      false);
}

int QXFight::SeatOfTower(int monsterId) {
  return GameCache::RoomInfo->MFightStyle() == FightStyle::推塔 && towerSeats ? towerSeats(monsterId) : -1;
}

bool QXFight::IsFriendlyMonster(int monsterId) {
  const int seat = SeatOfTower(monsterId);
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  // Even seats are one side and odd seats the other: for a player on seat 3, the tower of seat 1
  // is friendly and that of seat 2 is not. Without an own seat no tower is friendly.
  return seat != -1 && own && seat % 2 == own->Loc() % 2;
}

void QXFight::SetEffectObjectLayer(SceneObject& effect, int attackerID) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // With no main player there is no side to compare with, and the effect keeps the layer it has.
  if (!own || !own->PlayerInfo) return;
  const auto friendly = [&] {
    // Monsters are sorted out first because they have no group; a tower's seat decides, and other
    // monsters are enemies.
    if (GameCache::IsMonster(attackerID)) return IsFriendlyMonster(attackerID);
    const Ref<PlayerControllerManager> attacker = GameCache::GetPlayerPCM(attackerID);
    return !attacker || attacker->PlayerInfo->Group == own->PlayerInfo->Group;
  };
  effect.SetLayer(friendly() ? S::friendlyEffLayer : S::enemyEffLayer);
}

std::shared_ptr<Texture> QXFight::GetWillPaintTexture(const std::string& name) {
  static std::unordered_map<std::string, std::shared_ptr<Texture>> cachePaintTextures;
  if (const auto known = cachePaintTextures.find(name); known != cachePaintTextures.end()) return known->second;
  const std::shared_ptr<Bundle>& bundle = GameCache::PaintTexturesAssetBundle;
  // With no bundle yet, nothing is stored and a later call tries again. Once there is a bundle its
  // answer is kept, even a null one.
  return bundle ? cachePaintTextures[name] = bundle->Load<Texture>(name) : nullptr;
}

void QXFight::CalculateResult(const QxColor& colour1, const QxColor& colour2,
                              std::function<void(int, int, int)> callback) {
  std::vector<QxColor> all;
  int floor = 0;
  // The pixels are copied now, so ink laid while the count is running does not change the result.
  for (const TextureController* const picture : PaintColorController::Instance->Pictures()) {
    const std::vector<QxColor> pixels = picture->GetAllPiexl();
    all.insert(all.end(), pixels.begin(), pixels.end());
    // The first picture that has pixels is taken as the floor: with pictures of 100 and 40 pixels,
    // `all` holds 140 and the floor count is 100. The order of Pictures() therefore matters.
    if (!floor) floor = static_cast<int>(all.size());
  }
  const Ref<LiveInFightingInstance> tally = LiveInFightingInstance::Instance;
  // Set before the count starts, because it marks where in the joined list the floor ends.
  tally->FloorCount = floor;
  tally->CalculateResultWithDelay(std::move(all), colour1, colour2, std::move(callback));
}
