// Pictures and equipment models that have a bundle file each, read at the first request.
#pragma once

#include <memory>
#include <string>

class SceneObject;
class Texture;
struct Sprite;

class IconsBundleManager {
 public:
  // The same object for a name for the whole run; null when there is no such picture, and the next call looks again.
  static std::shared_ptr<Sprite> GetSprite(const std::string& sName);
  static std::shared_ptr<Texture> GetTexutre(const std::string& tName);
};

// What an item is worn as or used for.
enum class Item_Tpye : int32_t {
  武器 = 1,       // weapon
  发带 = 2,       // headband
  上衣 = 3,       // top
  鞋子 = 4,       // shoes
  礼包 = 5,       // gift
  道具 = 7,       // thing to use
  挂件 = 8,       // pendant
  货币 = 9,       // currency
  竞技符文 = 21,  // runes
  活力符文 = 22,
  时尚符文 = 23,
  战斗语音 = 24,     // battle voice
  头_衣_鞋_背 = 30,  // suits and what they cover
  头_衣_鞋 = 31,
  衣_鞋 = 32,
  头_衣 = 33,
  衣_背 = 34,
  芯片 = 35,        // chip
  药包 = 40,        // medicine
  大逃杀手雷 = 41,  // battle-royale grenade
  机甲头 = 91,      // mech parts
  机甲身 = 92,
  机甲脚 = 93,
};

class EquipmentBundleManager {
 public:
  // Null for types that are not worn as a model of their own.
  static std::shared_ptr<SceneObject> GetObjByBundle(Item_Tpye type, const std::string& equipName);
  static void ClearModelDic();  // when a fight is entered
};
