/*
 * Records hits as small stamps and lays lists of such stamps into pictures. A stamp names its
 * picture by its index in the lists from OnInitForPiexl, so these have to be set first, and both
 * ends need the same order. Ink travels as a seat number and is looked up in a table that the
 * first received list fills.
 */
#include "fight/paint/UGCMapTool.h"

#include "core/Debuger.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/link/SharedInk.h"
#include "fight/paint/QXFight.h"

using namespace std::chrono;

// For developers, who want to know how long a list takes.
static void LogTime(std::string_view line) {
  const DateTime now = TimeAction::DeviceTime();
  const year_month_day date(floor<days>(now));
  // Time since midnight. It is printed on a 12-hour clock without a mark for the half of the day,
  // so 15:04 reads 03:04.
  const hh_mm_ss clock(now - floor<days>(now));
  Debuger::Log("{}{:D2}/{:D2}/{:D4} {:D2}: {:D2}: {:D2}.{:D3} ", line, static_cast<unsigned>(date.month()),
               static_cast<unsigned>(date.day()), static_cast<int>(date.year()), make12(clock.hours()).count(),
               clock.minutes().count(), clock.seconds().count(), clock.subseconds().count());
}

// Both lists run in parallel: entry i of one belongs to entry i of the other. The pictures are
// bare pointers and have to outlive their use here.
void UGCMapTool::OnInitForPiexl(const std::vector<Ref<SceneObject>>& willPaintObjectList,
                                const std::vector<TextureController*>& TexList) {
  paintObjectList = willPaintObjectList;
  pictures = TexList;
}

void UGCMapTool::SetAllListToDicForPiexl(int16_t x, int16_t y, const RayVerts& rayVerts) {
  const auto object = std::ranges::find(paintObjectList, rayVerts.rayGameObject);
  if (object == paintObjectList.end()) return;
  // Seat and round get one byte each, so they have to stay below 256.
  const PiexlIndex stamp{x, y, static_cast<int16_t>(object - paintObjectList.begin()),
                         static_cast<uint8_t>(rayVerts.local), static_cast<uint8_t>(rayVerts.round)};
  if (!std::ranges::count(currentWillSendPiexlList, stamp)) currentWillSendPiexlList.push_back(stamp);
}

void UGCMapTool::SetAllListToDicForPiexl(const std::vector<RayVerts>& rayVertsList) {
  for (const RayVerts& hit : rayVertsList) {
    const auto object = std::ranges::find(paintObjectList, hit.rayGameObject);
    if (object == paintObjectList.end()) continue;
    const TextureController& picture = *pictures[static_cast<size_t>(object - paintObjectList.begin())];
    // From 0..1 to pixels, with the fraction cut off: 0.5 in a picture 512 wide is column 256.
    const Vec2 pixel = hit.rayHitCoord * Vec2(picture.GetWidth(), picture.GetHeight());
    SetAllListToDicForPiexl(static_cast<int16_t>(pixel.x), static_cast<int16_t>(pixel.y), hit);
  }
}

void UGCMapTool::RecievePiexlMapData(const std::vector<PiexlIndex>& piexlList) {
  LogTime("===============logOneString     : 测试开始数组数据时间   :");
  // Filled once. A seat without a fighter takes its ink by parity: seat 3 gets InkOf(0), seat 4
  // gets InkOf(1).
  if (colorDic.empty())
    for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList)
      colorDic[static_cast<uint8_t>(seat->Loc())] =
          seat->PlayerInfo ? QXFight::InkOf(*seat->PlayerInfo) : QXFight::InkOf(seat->Loc() % 2 ? 0 : 1);
  for (const PiexlIndex& stamp : piexlList) {
    // Looked up with find, since [] would add an entry for an unknown seat and paint with its
    // default colour.
    const auto ink = colorDic.find(stamp.colorByte);
    if (stamp.textureIndexInList < 0 || stamp.textureIndexInList >= std::ssize(pictures) || ink == colorDic.end())
      continue;
    TextureController& picture = *pictures[static_cast<size_t>(stamp.textureIndexInList)];
    // The round comes with the list, so it is capped before the pixels around the stamp are
    // gathered.
    picture.SetPiexls(PaintColorController::GetAround(Vec2(stamp.indexX, stamp.indexY),
                                                      std::min<int>(stamp.round, SharedInk::MostAround), picture),
                      ink->second);
  }
  // One upload per picture after all stamps, instead of one per stamp. Pictures without new paint
  // return at once.
  for (TextureController* const picture : pictures) picture->ApplyTex();
  LogTime("===============logTwoString     : 测试结束数组数据时间   :");
}
