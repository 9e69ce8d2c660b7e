/*
 * Turns a client's record into bytes and back, and picks the class of record by the style of a
 * fight. One template, Pass, serves both directions: with a writing queue it tells the fields,
 * with a reading one it fills them, so their order can't drift apart.
 */
#include "fight/link/MightUpProtocol.h"

#include "data/GameCache.h"
#include "fight/ChickUpProtocol.h"
#include "fight/link/Queues.h"
#include "fight/link/TowerUpProtocol.h"

const Skill* HitData::SkillOf(int16_t told) {
  const auto row = std::ranges::find_if(GameCache::BaseSkills,
                                        [told](const Skill& skill) { return static_cast<int16_t>(skill.ID) == told; });
  return row == GameCache::BaseSkills.end() ? nullptr : &*row;
}

std::unique_ptr<MightUpProtocol> MightUpProtocol::Make(FightStyle style) {
  if (style == FightStyle::推塔) return std::make_unique<TowerUpProtocol>();
  if (style == FightStyle::大逃杀) return std::make_unique<ChickUpProtocol>();
  return std::make_unique<MightUpProtocol>();
}

void MightUpProtocol::Pass(auto& queue) {
  auto hits = static_cast<uint8_t>(hitDatas.size());
  queue(hits);
  // A reader gets its room here, before the loop below fills each hit; for a writer the size stays
  // the same up to 255.
  hitDatas.resize(hits);
  queue(UpClientClock);
  PassSeats(queue);
  Each([&](UpProtocolItem& item) {
    item.Pos.Pass(queue);
    auto points = static_cast<uint8_t>(std::min<int>(item.AddMoScore, 255));
    queue(points);
    item.AddMoScore = points;
    item.PassStand(queue);
    item.PassForm(queue);
  });
  Each([&](UpProtocolItem& item) { item.PassAttack(queue); });
  for (HitData& hit : hitDatas) hit.Pass(queue);
  queue(isClear);
}

Bytes MightUpProtocol::ToRightAlignByteArray() const {
  QueueIn queue(QueueIn::Of::Client);
  // Pass writes back what it told, say 255 points for 300, so it works on a copy.
  MightUpProtocol(*this).Pass(queue);
  return queue.ToJavaReverseBitBytes();
}

bool MightUpProtocol::FromBytes(std::span<const uint8_t> bytes) {
  QueueOut queue(bytes);
  Pass(queue);
  return queue.IsAtEnd();
}
