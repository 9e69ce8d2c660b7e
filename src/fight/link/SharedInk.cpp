/*
 * Merges the ink of several clients so that the order of arrival doesn't matter. Stamps of
 * fighters run here enter through Paint, which also puts them into a message, and stamps from
 * elsewhere enter through Take. Both end in Lay, which compares ranks pixel by pixel before it
 * colours anything. The remembered ranks, messages and silences live in one object until
 * GameCache::Cleared empties them.
 */
#include "fight/link/SharedInk.h"

#include <map>

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Referee.h"
#include "fight/link/UpProtocolItem.h"
#include "fight/paint/PaintColorController.h"

namespace {

struct Shared {
  Scope scope;
  std::map<const TextureController*, std::vector<uint32_t>> laidAt;       // each pixel's moment
  std::map<int, std::pair<int, std::shared_ptr<InkMessage>>> paintedNow;  // by fighter: the frame, and its stamps
  std::map<int, double> silentSince;  // by the role whose client it is: the first ink that landed; 0: it told of some
  Shared() {
    GameCache::Cleared.Add(scope, [this] {
      laidAt.clear();
      paintedNow.clear();
      silentSince.clear();
    });
  }
};
Shared shared;

// Two fighters may paint in the same millisecond: the higher seat wins.
uint32_t Rank(uint32_t moment, const PlayerInfo& painter) {
  constexpr uint32_t Seats = ChickMaxUser;
  // Time decides first and the seat only breaks ties: at moment 1000, seats 3 and 5 give 32003 and
  // 32005, while seat 0 at moment 1001 gives 32032, above both.
  return moment * Seats + static_cast<uint32_t>(painter.ORoomUserInfo->Loc()) % Seats;
}

void Lay(TextureController& picture, int x, int y, int radius, uint32_t rank, const QxColor& ink) {
  std::vector<uint32_t>& laidAt = shared.laidAt[&picture];
  const auto width = static_cast<size_t>(picture.GetWidth());
  // A new picture's list is filled with zeros, and no rank is below zero, so its first ink lands
  // everywhere. Later calls keep the ranks while the size stays the same.
  laidAt.resize(width * static_cast<size_t>(picture.GetHeight()));
  static std::vector<PiexlStruct> onTop;
  onTop.clear();
  for (const PiexlStruct& place : PaintColorController::GetAround(Vec2(x, y), radius, picture)) {
    uint32_t& last = laidAt[static_cast<size_t>(place.y) * width + static_cast<size_t>(place.x)];
    // Equal ranks pass, since the stamps of one message share both moment and painter.
    if (rank < last) continue;
    last = rank;
    onTop.push_back(place);
  }
  picture.SetPiexls(onTop, ink);
}

// A robot counts under the client that controls it, so one ink message from there speaks for its
// robots too.
int ClientOf(const PlayerInfo& fighter) {
  const RoomUserInfo& seat = *fighter.ORoomUserInfo;
  return seat.isRobot ? seat.robotControllerID : seat.gid;
}

}  // namespace

bool SharedInk::IsToldByOthers(const PlayerInfo& painter) {
  constexpr double Patience = 3;  // seconds
  if (!painter.ORoomUserInfo || painter.RunsHere()) return false;
  // The wait starts at the first question only: asked first at 10 s, a silent client gets until
  // just before 13 s. The 0 that Take stores ends the wait for good.
  const double since = shared.silentSince.try_emplace(ClientOf(painter), Time::Now()).first->second;
  return since == 0 || Time::Now() - since < Patience;
}

bool SharedInk::HasTold(const PlayerInfo& painter) {
  if (!painter.ORoomUserInfo || painter.RunsHere()) return false;
  const auto client = shared.silentSince.find(ClientOf(painter));
  return client != shared.silentSince.end() && client->second == 0;
}

void SharedInk::Paint(const InkSpot& spot, PlayerInfo& painter, uint32_t now) {
  const auto& [picture, x, y, radius] = spot;
  auto& [frame, message] = shared.paintedNow[painter.UserId];
  // Tell gets the pointer while the message is still empty; the stamps pushed below land in that
  // same object.
  if (!message || std::exchange(frame, Time::Frame()) != Time::Frame()) {
    message = std::make_shared<InkMessage>();
    message->moment = now;
    painter.Tell(message);
  }
  const auto& pictures = PaintColorController::Instance->Pictures();
  const auto number = std::ranges::find(pictures, &picture) - pictures.begin();
  const PiexlIndex stamp{.indexX = static_cast<int16_t>(x),
                         .indexY = static_cast<int16_t>(y),
                         .textureIndexInList = static_cast<int16_t>(number),
                         .round = static_cast<uint8_t>(radius)};
  // A stroke may lay the same one twice.
  if (!std::ranges::count(message->stamps, stamp)) message->stamps.push_back(stamp);
  // Ranked by the message's moment, not by now, because Take ranks by it too and the clients must
  // agree.
  Lay(picture, x, y, radius, Rank(message->moment, painter), painter.SelfPaintColor);
}

void SharedInk::Take(const InkMessage& message, const PlayerInfo& painter) {
  if (!PaintColorController::Instance || !painter.ORoomUserInfo) return;
  shared.silentSince[ClientOf(painter)] = 0;
  const auto& pictures = PaintColorController::Instance->Pictures();
  for (const auto& [x, y, number, seat, radius] : message.stamps) {
    TextureController* const picture = number < std::ssize(pictures) ? pictures[static_cast<size_t>(number)] : nullptr;
    if (picture && x >= 0 && x < picture->GetWidth() && y >= 0 && y < picture->GetHeight())
      Lay(*picture, x, y, std::min<int>(radius, SharedInk::MostAround), Rank(message.moment, painter),
          painter.SelfPaintColor);
  }
}
