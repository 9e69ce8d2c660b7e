// Sides, as the local player sees them: on which layer everything of a fight lies, and what each side's rays look for.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/TeamColours.h"
#include "engine/physics/physics.h"

class PlayerInfo;
class Texture;

class QXFight {
 public:
  // Brawls and battle royale have more than two sides: they paint in their real colours, and have no bases.
  static bool IsFreeForAll();
  // What lies in the paint textures for the room's colours: 0 left, 1 right, 2 centre.
  static QxColor InkOf(int side);
  static QxColor InkOf(const PlayerInfo& painter);  // by its real colour, when it knows no other

  // What rays look for, by who casts them. The flag was set when the fighter was made.
  static bool isFriend(const PlayerInfo& caster);
  static LayerMask willRayHarmLayer(const PlayerInfo& caster);
  static LayerMask willRayHarmLayerExt(const PlayerInfo& caster);        // brawls: everybody
  static LayerMask willRaySupplyPackageLayer(const PlayerInfo& caster);  // the own side
  static LayerMask willPaintRayLayer(const PlayerInfo& caster);
  static LayerMask willPaintRayLayer(bool friendly);
  static LayerMask willRayPlayerObject(const PlayerInfo& caster);
  static int willRayCuttleFishObject(const PlayerInfo& caster);  // a layer

  // The same by the layer of the effect that moves. Brawls and battle royale: everybody.
  static LayerMask WillRayForEffect(int effectLayer);
  static LayerMask WillRayForEffectNoFloor(int effectLayer);
  static LayerMask WillRayForSupplyPackageNoFloor(int effectLayer);  // the own side
  static LayerMask WillRayForBrush(int effectLayer);

  // Layers follow the groups as they are now.
  static void SetPlayerColliderLayer(SceneObject& collider, const PlayerInfo& owner);
  static void SetPlayerObjectLayer(SceneObject& fighter, const PlayerInfo& owner);
  static void SetCuttleFishObjectLayer(SceneObject& fish, const PlayerInfo& owner);
  static void SetBaseObjectLayer(SceneObject& base, bool isFriendly);
  static void SetInsteadObjectLayer(SceneObject& object, int layer);
  // Everything active below, but effects and colliders.
  static void SetLayer(SceneObject& root, int layer);
  // Effects of an attacker who is nobody count as friendly.
  static void SetEffectObjectLayer(SceneObject& effect, int attackerID);
  // Tower push: which seat a tower stands for; -1 for other monsters. That mode sets `towerSeats`.
  static int SeatOfTower(int monsterId);
  static inline int (*towerSeats)(int monsterId) = nullptr;
  static bool IsFriendlyMonster(int monsterId);  // towers of the own side

  // A shape of ink; null when there is none of that name.
  static std::shared_ptr<Texture> GetWillPaintTexture(const std::string& name);
  // Counts the ink of two colours and the bare pixels over some 60 frames; walls count half.
  static void CalculateResult(const QxColor& colour1, const QxColor& colour2,
                              std::function<void(int, int, int)> callback);
};
