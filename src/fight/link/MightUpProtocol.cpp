#include "fight/link/MightUpProtocol.h"

#include "core/GameCache.h"
#include "fight/link/Queues.h"

const Skill* HitData::SkillOf(int16_t told) {
  const auto row = std::ranges::find_if(GameCache::BaseSkills,
                                        [told](const Skill& skill) { return static_cast<int16_t>(skill.ID) == told; });
  return row == GameCache::BaseSkills.end() ? nullptr : &*row;
}

void HitData::Pass(auto& queue) {
  auto locs = static_cast<uint8_t>(toUserLocs);
  queue(fromUserLoc), queue(SMsgIdx), queue(locs), queue(SkillID);
  toUserLocs = locs;
  EndPos.Pass(queue);
}

void MightUpProtocol::Pass(auto& queue) {
  auto hits = static_cast<uint8_t>(hitDatas.size());
  queue(hits);
  hitDatas.resize(hits);
  queue(UpClientClock);
  for (auto& seat : PlayerAndRobotsAtLoc) {
    bool isThere = seat.has_value();
    queue(isThere);
    if (isThere && !seat) seat.emplace();
  }
  const auto each = [this](auto pass) {
    for (auto& seat : PlayerAndRobotsAtLoc)
      if (seat) pass(*seat);
  };
  each([&](UpProtocolItem& item) {
    item.Pos.Pass(queue);
    auto points = static_cast<uint8_t>(std::min<int>(item.AddMoScore, 255));
    queue(points);
    item.AddMoScore = points;
    item.PassStand(queue);
    item.PassForm(queue);
  });
  each([&](UpProtocolItem& item) { item.PassAttack(queue); });
  for (HitData& hit : hitDatas) hit.Pass(queue);
  queue(isClear);
}

Bytes MightUpProtocol::ToRightAlignByteArray() const {
  QueueIn queue(QueueIn::Of::Client);
  MightUpProtocol(*this).Pass(queue);
  return queue.ToJavaReverseBitBytes();
}

bool MightUpProtocol::FromBytes(std::span<const uint8_t> bytes) {
  QueueOut queue(bytes);
  Pass(queue);
  return queue.IsAtEnd();
}
