/*
 * Paints a map's first ink once the own fighter exists. AutoPaint goes through the table's strips
 * for this map, DefaultPaintController through its three lists of points; both wait in a routine,
 * so starting them does not hold up the scene.
 */
#include "fight/paint/AutoPaint.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/PaintTextureController.h"
#include "fight/paint/QXFight.h"

namespace {

const RegisterComponent<AutoPaint> strips;
const RegisterComponent<DefaultPaintController> points;

bool FightBegins() { return static_cast<bool>(GameCache::MainPlayer()); }  // without him nothing is painted

}  // namespace

void AutoPaint::OnStarted() { Run(PaintStrips()); }

Routine AutoPaint::PaintStrips() {
  co_await Until(FightBegins);
  for (const MapPaintData& strip : GameCache::MapPaintDatas) {
    if (strip.MapID != GameCache::RoomInfo->mapId) continue;
    const Vec3 start = strip.PosStart();
    const Painter painter(QXFight::InkOf(strip.IsSelfColor() ? 0 : 1), strip.IsSelfColor(), 0);
    // The start is one corner; the distances from it to the other two points give the lengths of
    // the sides, which run along the world's axes whatever way the points lie.
    PaintTextureController::ConfigureDraw(start, Right, Forward, -Up, glm::distance(strip.PosV(), start),
                                          glm::distance(strip.PosH(), start), painter);
  }
}

void DefaultPaintController::OnStarted() { Run(Begin()); }

Routine DefaultPaintController::Begin() {
  constexpr double TutorialDelay = 15;
  co_await Until(FightBegins);
  // The tutorial's points appear 15 seconds after its fighter does.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::新手引导) co_await Seconds(TutorialDelay);
  OnInit();
}

void DefaultPaintController::OnInit() {
  Debuger::Log("DefaultPaintController   OnInit  : {}", uv2SavedList.size());
  PaintColorController& paint = *PaintColorController::Instance;
  // The shortest list sets the count, so lists of unequal length lose their surplus entries.
  const size_t count = std::min({uv2SavedList.size(), typeColorArray.size(), rotCountArray.size()});
  // Points whose type yields no ink are left out.
  for (size_t i = 0; i < count; ++i)
    if (const QxColor ink = QXFight::InkOf(typeColorArray[i]); !ink.isNonColor())
      paint.DefaultPaintColor(uv2SavedList[i], ink, paint.Object(), rotCountArray[i]);
}
