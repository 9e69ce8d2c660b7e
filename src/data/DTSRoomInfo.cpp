/*
 * Takes a server message about a battle-royale room and spreads it over this object, the seats of
 * the current room and the listeners. RefreshData first copies the plain values into members, then
 * handles equipment and users, and reports item changes at the end. The helpers read members such
 * as gid, DTSiid and DTSloc, so those must be taken before they run. Seats live in
 * GameCache::RoomInfo and not here, which is why that has to exist before users are taken or the
 * room is cleaned.
 */
#include "data/DTSRoomInfo.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "data/ActivityRows.h"
#include "data/DtsRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Take.h"

namespace {
constexpr int StartingItemSetting = 16;
}

const Item* DTSRoomInfo::DTSInitEquip() {
  const Config* const setting = GameCache::Config.Find(StartingItemSetting);
  // The setting's text is itself an item id, looked up anew on each call.
  return setting ? Item::GetItemByID(ToInt(setting->context)) : nullptr;
}

void DTSRoomInfo::Clean() {
  DTStid = Toid = 0;
  // Empties the seats of the shared current room; of this object only the team and target ids are
  // reset.
  GameCache::RoomInfo->RoomUserList.clear();
}

void DTSRoomInfo::RefreshData(const Json& data) {
  Take(data, "tp", vTp);
  Take(data, "gid", gid);
  Take(data, "dtsrid", DTSrid);
  Take(data, "dNum", DTSnum);
  Take(data, "dtstid", DTStid);
  Take(data, "toid", Toid);
  DTStime = data["dtsTime"].Long();
  // Notes by the synced clock when dtsTime arrived. A message without it leaves the mark where it
  // was.
  if (data.Has("dtsTime")) nowTime = SystemTime::syncTimeSecond();
  Take(data, "dtsPlan", Plan);
  Take(data, "dtsItemPlan", ItemPlan);
  Take(data, "serverIpPort", serverIpPort);
  Take(data, "dtsfri", DTSfri);
  Take(data, "state", DTSstate);
  Take(data, "iid", DTSiid);
  Take(data, "itemNum", DTSitemNum);
  Take(data, "itemValue", DTSitemValue);
  Take(data, "dnii", DTSdnii);
  Take(data, "loc", DTSloc);
  // Checked by presence, not content: an empty text is valid and means that nothing is left, so
  // the own list becomes empty.
  if (data.Has("dtsEquip")) TakeEquipment(data["dtsEquip"].String());
  for (const Json& entry : ListUnder(data, "users")) TakeUser(entry);
  Take(data, "dtsjoinid", dtsjoinid);
  const std::string_view change = EnumName(static_cast<DTSRoomOprType>(vTp));
  Debuger::LogError("{}{}", change.empty() ? Format("其他:{} ", vTp) : Format("{}！", change), data.Text());
  ReportItems(data);
}

// "type#id,worn,value;..." for each kind, between "##".
void DTSRoomInfo::TakeEquipment(const std::string& text) {
  std::vector<CharacterEquip> list;
  std::string rest = text;
  for (size_t end = 0; !rest.empty(); rest.erase(0, end)) {
    end = std::min(rest.find("##"), rest.size());
    const std::string group = rest.substr(0, end);
    // Moves end past the "##" before any continue, since the loop's erase uses it. For
    // "1#101,1,80##2#7,0,50" the first group ends at 10, end becomes 12, and "2#7,0,50" remains.
    end = std::min(end + 2, rest.size());
    const std::vector<std::string_view> parts = Split(group, "#");
    if (parts.size() < 2) continue;
    for (const std::string_view entry : Split(parts[1], ";")) {
      const std::vector<std::string_view> fields = Split(entry, ",");
      if (fields.size() < 3) continue;
      // The ID is just a running number from 1 over all kinds; the server sends none.
      list.push_back({.ID = static_cast<int>(list.size()) + 1,
                      .CharacterID = Role::OwnId(),
                      .EquipID = ToInt(fields[0]),
                      .Type = ToInt(parts[0]),
                      .IsEquip = ToInt(fields[1]),
                      .EquipValue = ToInt(fields[2])});
    }
  }
  // Only a message about the player himself replaces his list, but listeners are told in either
  // case.
  if (GameCache::GameUserInfo && gid == Role::OwnId()) GameCache::GameUserInfo->DTSCharacterEquipList = std::move(list);
  GameDelegateMgr::CallDTSFightEquipChange();
  Debuger::Log("大逃杀玩家装备变化：{}:{}", gid, text);
}

void DTSRoomInfo::TakeUser(const Json& entry) {
  RoomInfo& room = *GameCache::RoomInfo;
  RoomInfo::Seat seat = room.GetRoomUser(entry["gid"].Int(), RoomInfo::InLobby);
  if (!seat) {
    seat = room.RoomUserList.emplace_back(std::make_shared<RoomUserInfo>());
    // Raised while the new seat is still blank, so listeners must go by the two numbers they are
    // given.
    userAdded(entry["loc"].Int(), entry["gid"].Int());
  }
  // A zero or missing number keeps what the seat had, so a message may bring only part of a user.
  if (const int id = entry["gid"].Int()) seat->gid = seat->cid = id;
  if (const int team = entry["tid"].Int()) seat->teamNumber = team;
  if (const int loc = entry["loc"].Int()) seat->SetLoc(loc);
  // Colours repeat when team numbers run past the palette: a team number equal to DtsTeams gets
  // index 0 again.
  seat->teamColorIdx = seat->teamNumber % TeamColours::DtsTeams;
  seat->selfColor = TeamColours::GetDTSQxColor(seat->teamColorIdx).ToColor();
  const std::string info = entry["info"].String(), equip = entry["equipIds"].String();
  if (!info.empty() && !equip.empty()) {
    seat->SetInfo(info, equip);
    seat->TakeWeaponSkills();
  }
  room.UpdateRobotController(entry, *seat);
  // Comes last so that a starting weapon overrides whatever WeaponID the seat had until then.
  if (const Item* const start = DTSInitEquip(); start && start->Is(TbItemSubType1::武器))
    seat->UserEquips.WeaponID = start->ID;
}

void DTSRoomInfo::ReportItems(const Json& data) {
  // The change of an existing point. One message may carry both this and addnumber, and then two
  // reports go out.
  if (const int number = data["number"].Int()) {
    Debuger::Log("大逃杀物品变化：{}:{}:{}:{}:{}", gid, number, DTSiid, DTSitemNum, DTSitemValue);
    GameDelegateMgr::CallDTSFightItemChange(
        DTSMapItemData{.ID = number, .ItemIdList = {{DTSiid, DTSitemNum, DTSitemValue}}});
  }
  if (const int number = data["addnumber"].Int()) {
    DTSMapItemData point{.ID = number, .Oprid = gid};
    // The two numbers are x and z: "12.5,-3" becomes (12.5, 0, -3). With fewer than two the
    // position keeps its default.
    if (const std::vector<std::string_view> place = Split(DTSloc, ","); place.size() > 1)
      point.MapPosition = {ToFloat(place[0]), 0, ToFloat(place[1])};
    // "101,2,30;102,1,0" puts two items on the point; entries with fewer than three fields are
    // left out.
    for (const std::string_view entry : Split(DTSdnii, ";"))
      if (const std::vector<std::string_view> fields = Split(entry, ","); fields.size() > 2)
        point.ItemIdList.push_back({ToInt(fields[0]), ToInt(fields[1]), ToInt(fields[2])});
    Debuger::Log("大逃杀物品新增：{}:{}:{}:{}", gid, number, DTSdnii, DTSloc);
    GameDelegateMgr::CallDTSFightItemChange(point);
  }
}
