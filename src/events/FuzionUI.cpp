/*
 * Fills the brawl window when it starts: the event's dates come from the cached times, the
 * player's places from the reply to GetLdTop. The rest of the window works before that reply is
 * there.
 */
#include "events/FuzionUI.h"

#include "data/ActivityRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<FuzionUIMono> view;
static const Screens::Is screen("FuzionUI", [](int) { FuzionUI::Show(); });

void FuzionUI::Show() { Open("fuzion", {}, {.once = true}); }

void FuzionUI::OnStarted() {
  constexpr int Brawl = 1;
  // Row 1 has to be of the brawl type as well; without such a row the line shows a bare dash.
  const ActivityTime* const event = GameCache::actTimes.Find(Brawl);
  View->Text_TopTimetime->Set(event && event->Type == static_cast<int>(ActivityTimeType::大乱斗)
                                  ? Format("{} - {}", HandleString1(event->StartTime), HandleString1(event->EndTime))
                                  : std::string(" - "));
  View->mPicture->SetSprite(UIService::GetUISprite("mode_brawl"));
  WaitToEnable(View->Back);
  View->Back->BindClick([this] { CloseByShrinking([this] { Close(); }); });
  View->TopEliteBtn->BindClick([] { Screens::Open("LdTopUI"); });
  View->ShopShoping->BindClick([] { UITool::GetGotoByFunctionType(FunctionType::商城); });
  View->FightFighting->BindClick([this] {
    Screens::Open("LuanDouGameList");
    Close();
  });
  FightLinkUtil::Send("GetLdTop", Json::Of({}), {*this, [this](const Reply& reply) {
                                                   if (reply) ShowPlaces(reply.json);
                                                 }});
  OpenByFade(0.3f);
}

// "2026-12-24 00:00:00": its date, with dots.
std::string FuzionUI::HandleString1(std::string_view time) {
  // "2026-12-24 00:00:00" becomes "2026.12.24". Without a space find gives npos, and the whole
  // text is kept.
  return Replace(std::string(time.substr(0, time.find(' '))), "-", ".");
}

// Below 1: he isn't among the best.
void FuzionUI::ShowPlaces(const Json& reply) {
  constexpr std::pair<const char*, const char*> Lists[] = {{"oknr", "击败"}, {"ofnr", "胜场"}, {"onr", "场次"}};
  std::string places;
  // Places of 0 or less are left out. With oknr 3, ofnr 0 and onr 12 the text is "击败第3名   场次第12名":
  // the gap goes before an entry unless it is the first.
  for (const auto& [key, name] : Lists)
    if (const int place = reply[key].Int(); place > 0)
      places += Format("{}{}第{}名", std::string_view(places.empty() ? "" : "   "), name, place);
  View->mPlaces->Set(places.empty() ? "还没有你的名次，打一场就有了" : places);
}
