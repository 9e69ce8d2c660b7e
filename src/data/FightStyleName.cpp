/*
 * Looks up the display name of a fight style in a fixed table by the style's number, and gives the
 * number itself as text when the table has none: 1101 is "抢气球", while 9 comes back as "9".
 */
#include "data/FightStyleName.h"

#include <unordered_map>

std::string FightStyleName(FightStyle style) {
  // Built at the first call and kept for later ones.
  static const std::unordered_map<int, const char*> names = {
      {1, "涂地大战"},     {2, "随机武器"},     {3, "限时击败"},       {4, "目标击败"},       {5, "大乱斗"},
      {6, "战阶赛"},       {7, "大逃杀"},       {8, "限定武器"},       {11, "随机模式"},      {100, "新手引导"},
      {101, "打靶场"},     {1000, "默认"},      {1011, "新手训练关"},  {1012, "实战训练关"},  {1013, "强化训练关"},
      {1015, "UGCCreate"}, {1016, "UGCBattle"}, {1017, "UGC涂地大战"}, {1018, "UGC多人关卡"}, {1019, "UGC单人关卡"},
      {1101, "抢气球"},    {1102, "推塔"},      {1104, "PVE副本"},     {1107, "运输大战"},    {1108, "抢地盘"},
      {1109, "道具赛"},
  };
  const auto found = names.find(static_cast<int>(style));
  return found == names.end() ? std::to_string(static_cast<int>(style)) : found->second;
}
