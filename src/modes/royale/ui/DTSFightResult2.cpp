/*
 * Turns the settlement text of a battle royale into deeds for each player, grades them and fills
 * the last window with them. Show keeps the Json in the window, and OnStarted reads it: first the
 * team, then the own entry in it, then place, grade, chart and rows. ShowRewards comes after the
 * rows, because its layout depends on how many of them are used.
 */
#include "modes/royale/ui/DTSFightResult2.h"

#include "core/Debuger.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/Radar.h"
#include "fight/settlement/FightResult3C.h"
#include "fight/settlement/UIToolForFightResult.h"
#include "modes/royale/ui/DTSFightResult1.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "modes/royale/ui/DTSWatchFightUI.h"
#include "ui/RTTManager.h"

static const RegisterComponent<DTSFightResult2Mono> registered;
static const RegisterComponent<DTSFightResult2ListItemMono> row;

// "7,2,150,90;" gives one player: role 7, 2 kills, 150 damage, 90 seconds, and place 0, as the
// fifth field is missing. The empty piece behind the last ";" is skipped.
std::vector<RoyaleDeeds> RoyaleDeeds::Read(std::string_view text) {
  std::vector<RoyaleDeeds> all;
  for (const std::string_view entry : Split(text, ";")) {
    if (entry.empty()) continue;
    const std::vector<std::string_view> fields = Split(entry, ",");
    const auto number = [&](size_t i) { return i < fields.size() ? ToInt(fields[i]) : 0; };
    all.push_back({number(0), number(1), number(2), number(3), number(4)});
  }
  return all;
}

RoyaleDeeds::Marks RoyaleDeeds::Rate(int teamPlace) const {
  constexpr float FullHurt = 300;
  const RoomInfo& room = *GameCache::RoomInfo;
  const Ref<Fight> fight = Fight::Now();
  const auto opponents = static_cast<float>(room.FightRoomUserList.size() - room.MyDtsTeamGroup.size());
  Marks marks;
  // Without a running fight his own seconds stand in for its length. Length and opponents are kept
  // at 1 or more, even if he lasted 0 seconds or nobody opposed him.
  marks.live = UIToolForFightResult::GetLiveScore(
      static_cast<float>(seconds), std::max(1.0f, fight ? fight->ServerMSGClockTime : static_cast<float>(seconds)));
  marks.kill = UIToolForFightResult::GetKillScore(static_cast<float>(kills), std::max(1.0f, opponents));
  marks.hurt = UIToolForFightResult::GetHurtScore(damage, FullHurt);
  marks.grade = UIToolForFightResult::GetFinalScore(marks.live, marks.kill, marks.hurt, place, teamPlace);
  return marks;
}

void DTSFightResult2ListItemMono::Show(const RoyaleDeeds& deeds) {
  const RoomInfo::Seat seat = GameCache::RoomInfo->GetRoomUser(deeds.role, RoomInfo::InFight);
  Name->Set(seat ? Plain(seat->name) : "");
  Kill->Set(std::to_string(deeds.kills));
  Hurt->Set(std::to_string(deeds.damage));
  LiveTime->Set(UtilTool::GetTimeLong(deeds.seconds));
  // Grades 1 to 4 pick the sprites 0 to 3. The -1 leaves the place of the team out of it.
  EvaluateIcon->SetSprite(deeds.Rate(-1).grade - 1);
  MyImg->SetActive(deeds.role == Role::OwnId());
}

void DTSFightResult2::Show(const Json& settlement) {
  Debuger::Log("returndata:{}", settlement.Text());
  // A later settlement is logged above but changes nothing while the window is open.
  if (Instance) return;
  ScenesManager::SetGameStaue(GameStaue::结束);
  Open("dtsfightresult2", [settlement](DTSFightResult2& window) { window.returnData = settlement; }, {.once = true});
}

void DTSFightResult2::OnStarted() {
  if (DTSFightResult1::Instance) DTSFightResult1::Instance->Close();
  if (DTSWatchFightUI::Instance) DTSWatchFightUI::Instance->Close();
  View->BackBtn->BindClick(FightResult3C::ExitToRoom);
  const std::vector<RoyaleDeeds> team = RoyaleDeeds::Read(returnData["usersInfo"].String());
  const auto found = std::ranges::find(team, Role::OwnId(), &RoyaleDeeds::role);
  // If the settlement doesn't list him, his deeds are all 0 and the window is filled with those.
  const RoyaleDeeds own = found == team.end() ? RoyaleDeeds() : *found;
  // A teamRank of 3 beats an own place of 5; a teamRank of 0 leaves the 5.
  const int teamPlace = returnData["teamRank"].Int(), place = teamPlace < 1 ? own.place : teamPlace;
  const RoyaleDeeds::Marks marks = own.Rate(teamPlace);

  View->Rank->Set(Format("第  <color=#FFECAFFF><size=68>{}</size></color>  名", place));
  View->Evaluate_Text->SetSprite(place == 1);
  View->Evaluate_Icon->SetSprite(marks.grade - 1);
  View->Radar0->Set(Format("生存      {:F1}", marks.live));
  View->Radar1->Set(Format("击杀      {:F1}", marks.kill));
  View->Radar2->Set(Format("伤害      {:F1}", marks.hurt));
  View->Chart->SetScores(static_cast<float>(own.kills), static_cast<float>(own.damage), 0, 0,
                         static_cast<float>(own.seconds));
  for (size_t i = 0; i < View->TeamGroup.size(); ++i) {
    View->TeamGroup[i]->Object().SetActive(i < team.size());
    if (i < team.size()) View->TeamGroup[i]->Show(team[i]);
  }

  // Capped at the slots there are: ShowRewards subtracts this number from them, unsigned, and must
  // not fall below 0.
  ShowRewards(std::min(team.size(), View->TeamGroup.size()));

  const RoomInfo::Seat seat = GameCache::RoomInfo->GetSelfInfo();
  if (!seat) return;
  View->Name->Set(Plain(seat->name));
  RTTManager::ShowHead(View->Head, CharacterLook::Of(*seat));
}

// Right below the team. A small one stands in the middle.
void DTSFightResult2::ShowRewards(size_t rows) {
  constexpr float Row = 62, First = 84, Below = 60;
  constexpr int Gold = 1;
  const float missing = Row * static_cast<float>(View->TeamGroup.size() - rows);
  // Four rows give 84 - 186 - 60 = -162, one row gives 84 - 0 - 60 = 24.
  View->Got->SetAnchoredPosition({0, First - Row * (static_cast<float>(rows) - 1) - Below});
  // Moves from where it stands, so a second call would shift it again. With four slots and one
  // row, missing is 186 and it goes down by 62.
  View->Deeds->SetAnchoredPosition(View->Deeds->AnchoredPosition() - Vec2(0, missing / 3));
  const std::string rewards = returnData["rewards"].String();
  int gold = 0;
  // "1,50;2,5;1,20" makes 70: the kind 2 is passed over, and so is an entry without an amount.
  for (const std::string_view entry : Split(rewards, ";"))
    if (const auto reward = Split(entry, ","); reward.size() > 1 && ToInt(reward[0]) == Gold) gold += ToInt(reward[1]);
  const int experience = returnData["exp"].Int();
  View->Got->Object().SetActive(gold > 0 || experience > 0);
  View->Gold->Set(Format("+{}", gold));
  View->Experience->Set(Format("经验 +{}", experience));
}
