// Battle royale: the team room and what the server reports while it waits for the fight.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/event.h"
#include "engine/base/names.h"

class Json;
struct Item;

ENUM(DTSRoomOprType, 加入大逃杀房间 = 1, 加入大逃杀队伍, 离开大逃杀队伍, 加入机器人队伍, 开始战斗, 标记跳跃点,
     取消标记跳跃点, 掉线, 重新连接, 拾取物品, 丢弃物品, 更换装备, 使用物品, 死亡掉落, 召唤机甲, 结算)

// Its seats are those of the current room.
class DTSRoomInfo {
 public:
  int vTp = 0;  // DTSRoomOprType of the last message
  int DTSrid = 0, DTSnum = 0, DTStid = 0, Toid = 0;
  int64_t DTStime = 0, nowTime = 0;
  int Plan = 0, ItemPlan = 0;
  int gid = 0;  // whom the message is about
  std::string dtsjoinid, serverIpPort;
  int DTSfri = 0;
  int DTSstate = 0;  // 2: the fight has begun
  int DTSiid = 0, DTSitemNum = 0, DTSitemValue = 0;
  std::string DTSdnii, DTSloc;

  // Seat and role id of somebody who is new in the room: whoever reads the fight's frames keeps a place for them.
  static inline Event<int, int> userAdded;

  void RefreshData(const Json& data);
  void Clean();
  // What every fighter starts with; null while the server names nothing.
  static const Item* DTSInitEquip();

 private:
  void TakeEquipment(const std::string& text);
  void TakeUser(const Json& entry);
  void ReportItems(const Json& data);
};
