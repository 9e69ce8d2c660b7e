/*
 * Builds the logged-in player from the login reply and later brings the same object up to date.
 * FromLogin reads each part of the reply into a new Role; Refresh runs it again on a later reply
 * and takes over the parts, so that both go through the same parsing. The month card and the
 * completed achievements are compared with their former values to find what is still to be
 * announced. Sex and OwnId answer from the player held in GameCache, with defaults while there is
 * none.
 */
#include "data/Role.h"

#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Take.h"

namespace {

// Objects come as such or as a text that holds one.
Json ObjectOf(const Json& value) {
  // A text that doesn't parse, or a value of another kind, becomes an empty object, so that
  // callers can look for members without checking.
  Json object = value.IsText() ? Json::Parse(value.String()).value_or(Json()) : value;
  return object.IsObject() ? object : Json::Of({});
}

// Members by their keys, exactly or else whatever their case.
template <class T>
void ReadMembers(const Json& json, T& value) {
  // Goes by the fields of T, not by the keys received: unknown keys are ignored, and a field
  // without a key keeps its default.
  for (const Field& field : TypeOf<T>().fields) {
    const Json* member = json.Find(field.name);
    // An exact key wins. Otherwise the first member that matches in lower case is taken, as
    // `member` is set from then on.
    for (const auto& [key, other] : json.Members())
      if (!member && Lower(key) == Lower(field.name)) member = &other;
    // Writes straight to the field's place in `value`, so the type and offset must come from T's
    // own description. A value that doesn't fit is logged and the other fields are still read.
    if (member && !FromJson(field.type(), reinterpret_cast<char*>(&value) + field.offset, *member))
      LogWarning("Login: {} can't be {}", field.name, member->Text());
  }
}

// Two entries with one id refresh the same record. Entries that aren't objects are skipped.
void ReadActivities(const Json::Array& list, std::string_view idKey, std::map<int, CommonActivityData>& activities) {
  for (const Json& entry : list)
    if (const int id = entry[idKey].Int(); entry.IsObject()) activities[id].RefreshData(id, entry);
}

}  // namespace

// The text and the worn parts have to change together; assigning Equipids alone would leave the
// parts of the former outfit.
void RoleInfo::SetEquipids(std::string equip) {
  Equipids = std::move(equip);
  Wear(Equipids);
}

// Commas around both keep an id from matching inside another: "1" isn't in "11,12", but "12" is,
// although no comma follows it there.
bool RoleInfo::Holds(const std::string& list, std::string_view entry) {
  return Contains("," + list + ",", Format(",{},", entry));
}

RoleInfo RoleInfo::FromJson(const Json& json) {
  RoleInfo info;
  ReadMembers(ObjectOf(json), info);
  // Comes after the members, because it works on the Equipids they brought.
  info.Wear(info.Equipids);
  return info;
}

// "1,7,350" is a VIP of level 7 with 350 experience. Missing fields count as 0.
void MonthCardData::InitData(std::string_view text) {
  const std::vector<std::string_view> fields = Split(text, ",");
  isVip = ToInt(fields[0]) == 1;
  vipLevel = fields.size() > 1 ? ToInt(fields[1]) : 0;
  exp = fields.size() > 2 ? ToInt(fields[2]) : 0;
}

void RoleSocial::SetMonthCard(std::string text) {
  const Own<MonthCardData> before = CurMonthCard;
  monthCard = std::move(text);
  // A new card, not the old one rewritten: `before` may become LastMonthCard and has to keep its
  // old level.
  CurMonthCard = Own<MonthCardData>::Make();
  CurMonthCard->InitData(monthCard);
  // The last level that was announced stays until the next one is: several texts may follow each other. A new season
  // begins below it.
  if (!LastMonthCard) LastMonthCard = before;
  // With 5 announced, a rise to 7 and then 8 leaves 5 in place, so the whole rise is still
  // visible. A drop to 1 moves the mark down to 1.
  if (LastMonthCard && LastMonthCard->vipLevel > CurMonthCard->vipLevel) LastMonthCard = CurMonthCard;
}

// With {"rs3":5}, currency 3 gives 5. `rs` is parsed anew on each call.
int RoleSocial::Amount(int currency) const {
  if (currency == 1) return copper;
  if (currency == 2) return diamond;
  return Json::Parse(rs).value_or(Json())[Format("rs{}", currency)].Int();
}

RoleSocial RoleSocial::FromJson(const Json& json) {
  RoleSocial social;
  const Json object = ObjectOf(json);
  // Brings only the text of the month card; SetMonthCard below makes the card itself.
  ReadMembers(object, social);
  // An empty card is one too: the first rise from it is announced.
  if (std::ranges::any_of(object.Members(),
                          [](const Json::Member& member) { return Lower(member.first) == "monthcard"; }))
    social.SetMonthCard(social.monthCard);
  return social;
}

FriendStatus RoleFriend::FStatus() const { return static_cast<FriendStatus>(Status); }

void RoleFriend::SetInfo(std::string text) {
  info = std::move(text);
  // Taken from FriendID, so that one has to be set before the info.
  baseinfo.roleId = FriendID;
  baseinfo.SetRoleBaseInfo(info);
}

void RoleFriend::SetEquip(std::string text) {
  equip = std::move(text);
  Wear(equip);
}

RoleFriend RoleFriend::FromJson(const Json& entry) {
  RoleFriend person;
  // First of all, since SetInfo passes the id on. "id" goes before "roleId" when both are there.
  person.FriendID = entry[entry.Has("id") ? "id" : "roleId"].Int();
  person.Status = entry["status"].Int();
  if (entry.Has("info")) person.SetInfo(entry["info"].String());
  if (entry.Has("equip")) person.SetEquip(entry["equip"].String());
  return person;
}

Own<Role> Role::FromLogin(const Json& reply) {
  auto role = Own<Role>::Make();
  role->userId = reply["uid"].Int();
  role->roleId = reply["roleId"].Int();
  role->createtime = reply["createtime"].Int();
  role->roleInfo = Own<RoleInfo>::Make(RoleInfo::FromJson(reply["info"]));
  role->roleSocial = Own<RoleSocial>::Make(RoleSocial::FromJson(reply["social"]));
  role->roleConfig = ObjectOf(reply["config"]);
  role->ainfo = ObjectOf(reply["ainfo"]);
  role->carnival = ObjectOf(reply["carnival"]);
  role->dayConfig = ObjectOf(reply["dayConfig"]);
  role->roleAchive = ObjectOf(reply["achive"]);
  // The starting point for NoteCompleted: what was complete at the login isn't announced as new.
  role->lastRoleInfo.lastCompleteAchieve = role->roleAchive["completeAchieve"].String();
  role->roleTask = ObjectOf(reply["task"]);
  role->roleDayTask = ObjectOf(reply["daytask"]);
  role->ttask = ObjectOf(reply["ttask"]);
  role->tstask = ObjectOf(reply["tstask"]);
  role->roleActivity = reply["activity"].String();
  role->treward = reply["treward"].String();
  role->tctask = reply["tctask"].String();
  role->CharacterRunePageList = CharacterService::ReadRunePages(reply["runepages"]);
  role->answersByName = reply["ext"].Int() == 1;
  role->anumber = reply["anumber"].Int();
  role->astate = reply["astate"].Int();
  ReadActivities(ListUnder(reply, "activityList"), "activityid", role->CommonActivityDataList);
  ReadActivities(ListUnder(reply, "levelTaskList"), "level", role->LeevelMapDataList);
  return role;
}

// Needs a role whose roleInfo and roleSocial exist already. The identity, createtime and
// answersByName keep the values of the first login.
void Role::Refresh(const Json& reply) {
  const Own<Role> now = FromLogin(reply);
  // Set aside because copying the whole of roleSocial below overwrites both. Put back, they let
  // SetMonthCard compare the new text with the card the player had, not with the one just parsed.
  const Own<MonthCardData> card = roleSocial->CurMonthCard, announced = roleSocial->LastMonthCard;
  *roleInfo = *now->roleInfo;
  *roleSocial = *now->roleSocial;
  roleSocial->CurMonthCard = card;
  roleSocial->LastMonthCard = announced;
  roleSocial->SetMonthCard(roleSocial->monthCard);
  for (Json Role::* const part : {&Role::roleConfig, &Role::ainfo, &Role::carnival, &Role::dayConfig, &Role::roleAchive,
                                  &Role::roleTask, &Role::roleDayTask, &Role::ttask, &Role::tstask})
    this->*part = std::move((*now).*part);
  for (std::string Role::* const part : {&Role::roleActivity, &Role::treward, &Role::tctask})
    this->*part = std::move((*now).*part);
  // Gets the new text as an argument, while lastRoleInfo still holds the old one to compare with.
  lastRoleInfo.NoteCompleted(now->lastRoleInfo.lastCompleteAchieve);
  CharacterRunePageList = std::move(now->CharacterRunePageList);
  anumber = now->anumber;
  astate = now->astate;
  CommonActivityDataList = std::move(now->CommonActivityDataList);
  LeevelMapDataList = std::move(now->LeevelMapDataList);
}

// "101,1;102,1" followed by "101,1;102,1;103,1" queues 103. Entries are compared whole, so "101,2"
// after "101,1" counts as new too.
void LastRoleInfo::NoteCompleted(const std::string& achievements) {
  // The outer ";" let the first and last entries match like those between them.
  const std::string before = ";" + lastCompleteAchieve + ";";
  for (const std::string_view entry : Split(achievements, ";")) {
    if (entry.empty() || Contains(before, Format(";{};", entry))) continue;
    const int id = ToInt(Split(entry, ",")[0]);
    // An id of 0 is dropped, and one still waiting to be shown isn't queued twice.
    if (id && std::ranges::count(showAchieveIds, id) == 0) showAchieveIds.push_back(id);
  }
  lastCompleteAchieve = achievements;
}

// The pointer leads into RoleFriends and holds only until that list changes.
const RoleFriend* Role::FindFriend(int id) const {
  const auto found = std::ranges::find(RoleFriends, id, &RoleFriend::FriendID);
  return found == RoleFriends.end() ? nullptr : &*found;
}

// Somebody who isn't in the list isn't blocked.
bool Role::IsBlocked(int id) const {
  const RoleFriend* const person = FindFriend(id);
  return person && person->FStatus() == FriendStatus::黑名单;
}

// The first match, whether expired or not; callers that care have to ask Expired.
const RoleItem* Role::FindItem(int itemId) const {
  const auto found = std::ranges::find(roleItemList, itemId, &RoleItem::itemId);
  return found == roleItemList.end() ? nullptr : &*found;
}

void Role::AddChat(ChatInfo line) {
  constexpr size_t MaxLines = 50;
  roleChat.push_back(std::move(line));
  while (roleChat.size() > MaxLines) roleChat.pop_front();
  // After the trimming, which takes lines from the front, so the new line is still the last one.
  ChatCache::ChatAdded(roleChat.back());
}

// The default 1 makes rewards and titles show the man's side while no profile is there.
int Role::Sex() {
  return GameCache::GameUserInfo && GameCache::GameUserInfo->roleInfo ? GameCache::GameUserInfo->roleInfo->sex : 1;
}

int Role::OwnId() { return GameCache::GameUserInfo ? GameCache::GameUserInfo->roleId : 0; }
