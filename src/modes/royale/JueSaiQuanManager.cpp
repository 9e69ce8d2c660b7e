/*
 * Runs the last contest of a fight: an area opens, teams paint it, and the one that holds it
 * gathers points until it wins. OnFrame sets the pace and calls the other steps in turn.
 * ShowEvacuate has to come first, since it fills the floor samples and the list of teams.
 * CheckOwenArea then counts samples by colour and names the holder, and AddScroe moves the scores
 * about once a second and tells the referee who got away. Without samples nobody can become
 * holder, and nothing is scored.
 */
#include "modes/royale/JueSaiQuanManager.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/ChipRows.h"
#include "data/DtsRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsReferee.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"

static const RegisterComponent<JueSaiQuanManager> registered;

namespace {

// The circle's numbers in the table of parameters, and what holds without a row.
struct Parameter {
  int id, value;
  int Get() const {
    const ParameterConfig* const row = GameCache::ndjopeninfos.Find(id);
    return row ? row->Value : value;
  }
};
constexpr Parameter ShownAfter{1001, 10}, UnlockedAfterThat{1002, 10}, BeforeScores{1004, 2};  // seconds
constexpr Parameter Share{1003, 75};                                                           // percent
constexpr Parameter Gain{1005, 10}, Loss{1006, 3}, Most{1007, 100};

// Where one of the two rows is missing, neither counts.
int UnlockedAfter() {
  const auto& rows = GameCache::ndjopeninfos;
  const bool both = rows.Find(ShownAfter.id) && rows.Find(UnlockedAfterThat.id);
  return both ? ShownAfter.Get() + UnlockedAfterThat.Get() : ShownAfter.value + UnlockedAfterThat.value;
}

bool IsRound(const MapEvacuatePositionItemData& area) { return area.范围类型 == static_cast<int>(RangeType::圆形); }

// Where its floor is looked at, from its middle: on rings, each with twice as many places as the last one, or in rows.
std::vector<Vec3> Places(const MapEvacuatePositionItemData& area) {
  std::vector<Vec3> places;
  if (IsRound(area)) {
    constexpr int Most = 256;
    places.emplace_back(0);
    int count = 4;
    // Rings lie 1 apart, and the last one is pulled in to the edge. A radius of 2.5 gives rings at
    // 1, 2 and 2.5 with 4, 8 and 16 places, 29 with the middle.
    for (float ring = 1; ring < area.圆形半径 + 1; ++ring, count = std::min(2 * count, Most))
      for (int i = 0; i < count; ++i) {
        const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(count);
        places.push_back(std::min(ring, area.圆形半径) * Vec3(std::sin(angle), 0, std::cos(angle)));
      }
    return places;
  }
  constexpr int Steps = 10;
  // Both ends count: 11 by 11 places, from minus half to plus half of each side.
  for (int x = 0; x <= Steps; ++x)
    for (int z = 0; z <= Steps; ++z)
      places.emplace_back(area.方形长 * (static_cast<float>(x) / Steps - 0.5f), 0,
                          area.方形宽 * (static_cast<float>(z) / Steps - 0.5f));
  return places;
}

}  // namespace

void JueSaiQuanManager::OnFrame() {
  // In other phases everything below stands still, scoring too, but closedAt stays as it is, so
  // the waiting times run on.
  const Zone& zone = DTSNarrowSafetyRangeManager::Now();
  if (!ScenesManager::IsGameRun() || zone.NarrowSafetyRangeNum == 0 || zone.phase != DTSNarrowType::等待刷新毒圈)
    return;
  const double now = Time::Now();
  if (!closedAt) closedAt = now;
  if (!isShowEvacuate && now >= closedAt + ShownAfter.Get()) ShowEvacuate();
  if (!isUnlockEvacuate && now >= closedAt + UnlockedAfter()) {
    isUnlockEvacuate = true;
    Msg::Show("撤离点解锁");
  }
  if (!isUnlockEvacuate) return;
  CheckOwenArea();
  if (holder < 0 || now < nextScoreAt) return;
  // Adds to the old time and not to now, so late frames don't slow the count; after a long one,
  // the next frames catch up with one score each.
  nextScoreAt += 1;
  AddScroe();
}

void JueSaiQuanManager::ShowEvacuate() {
  constexpr float Depth = 50;
  // Set before anything can fail, so that a missing or empty table isn't tried again in each
  // frame.
  isShowEvacuate = true;
  Msg::Show("撤离点开启");
  const RoomInfo& room = *GameCache::RoomInfo;
  const auto& data = GameCache::DataAssetBundle;
  const std::string table = "MapEvacuatePos" + std::to_string(room.mapId);
  if (!data || !data->Has(table)) return Debuger::LogError("缺少撤离点的配置 地图ID = {}", room.mapId);
  // Plans count from 1: with three points, plan 5 takes index 4 % 3 = 1, and plans 0 and 1 both
  // take the first.
  const auto points = TableUtil::ReadTableOfRS<MapEvacuatePositionItemData>(data->Text(table));
  if (points.empty()) return;
  // By the zone's plan: it is the same one for everybody, and lies where the poison doesn't.
  const MapEvacuatePositionItemData& area =
      points[static_cast<size_t>(std::max(0, room.DtsNarrowID - 1)) % points.size()];
  const auto floorAt = [](Vec3 place) {
    return Physics::Ray(place + Up * Depth, -Up, 2 * Depth, SettingUtil::floorRayLayer);
  };
  // Places without a floor below are left out, so the share a team needs is one of real floor.
  for (const Vec3& aside : Places(area))
    if (const Hit floor = floorAt(area.GetPos() + aside)) samples.push_back(floor);
  for (const RoomInfo::Seat& seat : room.FightRoomUserList)
    if (seat->PlayerInfo && std::ranges::find(groups, seat->teamNumber, &DaTaoShaGroupData::mGroup) == groups.end())
      groups.push_back({seat->teamNumber, seat->PlayerInfo->SelfPaintColor});
  const Hit middle = floorAt(area.GetPos());
  const char* const effect = IsRound(area) ? "Finals_Cylinde_Eff" : "Finals_Eff";
  if (const Ref<SceneObject> shown = EffectRecoveryManager::ShowAt(middle ? middle.point : area.GetPos(),
                                                                   EffectRecoveryManager::GetEffectObject(effect)))
    shown->SetLocalScale(IsRound(area) ? Vec3(2 * area.圆形半径, 1, 2 * area.圆形半径)
                                       : Vec3(area.方形长, 1, area.方形宽));
}

// Who holds it keeps it until others have enough of it.
void JueSaiQuanManager::CheckOwenArea() {
  constexpr float Enough = 0.3f;  // of a sample's pixels
  for (DaTaoShaGroupData& group : groups) group.mCount = 0;
  // Whose pixels are enough first has the sample, and be it nobody.
  for (const Hit& sample : samples) {
    const std::vector<QxColor> pixels = PaintColorController::PixelsAt(sample);
    // Goes through ever longer beginnings of the list, and asks whether the latest pixel's colour
    // has been seen often enough, which is 3 times among 9 pixels. A colour that belongs to no
    // team doesn't end the search, but having no colour does.
    for (size_t seen = 1; seen <= pixels.size(); ++seen) {
      const QxColor& colour = pixels[seen - 1];
      const auto same = std::ranges::count(std::span(pixels).first(seen), colour);
      if (static_cast<float>(same) < Enough * static_cast<float>(pixels.size())) continue;
      const auto group = std::ranges::find(groups, colour, &DaTaoShaGroupData::mColor);
      if (group != groups.end()) ++group->mCount;
      if (group != groups.end() || colour.isNonColor()) break;
    }
  }
  // Strictly more than the share: at 75 percent of 121 samples, 90 are too few (9000 against 9075)
  // and 91 will do. The present holder is passed over, so its scoring time isn't set back.
  for (const DaTaoShaGroupData& group : groups)
    if (group.mGroup != holder && group.mCount * 100 > Share.Get() * static_cast<int>(samples.size())) {
      holder = group.mGroup;
      nextScoreAt = Time::Now() + BeforeScores.Get() + 1;
      Msg::Show(Format("撤离点当前占领队伍 ： {}", holder));
    }
}

void JueSaiQuanManager::AddScroe() {
  const auto most = static_cast<float>(Most.Get());
  for (DaTaoShaGroupData& group : groups) {
    // The sum has to pass the most before it is clamped: with gains of 10 and a most of 100, a
    // team that starts at 0 stands at 100 after ten gains and wins with the eleventh.
    const float score = group.mGroupScroe + static_cast<float>(group.mGroup == holder ? Gain.Get() : -Loss.Get());
    group.mGroupScroe = std::clamp(score, 0.0f, most);
    Debuger::LogError("队伍分数 ： {}:{}", group.mGroup, group.mGroupScroe);
    if (score <= most) continue;
    Msg::ShowMsgSucc(Format("队伍胜利 ： {}:{}", group.mGroup, group.mGroupScroe));
    if (const Ref<DtsReferee> referee = DtsReferee::Now()) referee->Escape(group.mGroup);
    SetEnabled(false);
    return;
  }
}
