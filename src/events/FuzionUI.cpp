#include "events/FuzionUI.h"

#include "data/EventTimes.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<FuzionUIMono> view;
static const Screens::Is screen("FuzionUI", [](int) { FuzionUI::Show(); });

void FuzionUI::OnStarted() {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::大乱斗);
  View->Text_TopTimetime->Set(event ? EventDates(*event) : std::string());
  View->mPicture->SetSprite(UIService::GetUISprite("mode_brawl"));
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->TopEliteBtn->BindClick([] { Screens::Open("LdTopUI"); });
  View->FightFighting->BindClick([this] {
    Screens::Open("LuanDouGameList");
    Close();
  });
  FightLinkUtil::Send("GetLdTop", Json::Of({}), {*this, [this](const Reply& reply) {
                                                   if (reply) ShowPlaces(reply.json);
                                                 }});
  OpenAnimation();
}

// Below 1: he isn't among the best.
void FuzionUI::ShowPlaces(const Json& reply) {
  constexpr std::pair<const char*, const char*> Lists[] = {{"oknr", "击败"}, {"ofnr", "胜场"}, {"onr", "场次"}};
  std::string places;
  for (const auto& [key, name] : Lists)
    if (const int place = reply[key].Int(); place > 0)
      places += Format("{}{}第{}名", std::string_view(places.empty() ? "" : "   "), name, place);
  View->mPlaces->Set(places.empty() ? "还没有你的名次，打一场就有了" : places);
}
