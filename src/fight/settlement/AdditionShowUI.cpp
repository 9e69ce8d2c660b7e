/*
 * Gathers the bonuses on experience and coins after a fight and shows them as two badges with a
 * panel of details. GetAddition adds up cards and the two lists in _content, then hands a total
 * and its lines to each badge. Pressing a badge shows the lines it was given last; letting go
 * gathers them anew.
 */
#include "fight/settlement/AdditionShowUI.h"

#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "core/UtilTool.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "fight/settlement/FightResultExp2.h"

static const RegisterComponent<AdditionShowUI> registered;

void AdditionShowUI::OnPointDownSkill() {
  constexpr size_t LineLength = 8;
  constexpr float LineHeight = 40, Margin = 40;
  AddMsg->Set(AddString);
  // Rounds up: 17 characters are (17 + 7) / 8 = 3 lines, so the background becomes 40 * 3 + 40 =
  // 160 high.
  const size_t lines = (CharacterCount(AddString) + LineLength - 1) / LineLength;
  Bg->Object().SetLocalEuler(BGvector3);
  const float height = LineHeight * static_cast<float>(lines) + Margin;
  Bg->SetHeight(height);
  Debuger::Log("MsgRect:{} BGRect:{}", lines * 20, height);
  AdditionInfoUI->SetActive(true);
}

// For the next time: what is left has become less.
void AdditionShowUI::OnPointUpSkill() {
  // The result screen may be gone by now; the panel closes all the same.
  if (FightResultExp2::Instance) FightResultExp2::Instance->GetAddition();
  AdditionInfoUI->SetActive(false);
}

namespace {

struct Bonus {
  std::string lines;
  float total = 0;
};

std::string TimeText(int64_t seconds) {
  return UtilTool::GetTimeFormat(static_cast<int>(seconds), UtilTool::TimeType::时);
}

// Cards that counted in this fight, and still have something left: some fights, or the time until their end.
void AddCards(const std::string& applied, Bonus& experience, Bonus& coins) {
  const std::string held = GameCache::GameUserInfo->roleConfig["eacBuff"].String();
  for (const std::string_view entry : Split(held, ";")) {
    const auto parts = Split(entry, ",");
    const Item* const card = GameCache::Items.Find(ToInt(parts[0]));
    const bool counts = card && (card->Is(TbItemSubType1::经验卡) || card->Is(TbItemSubType1::金币卡));
    // The commas around both sides keep ID 12 from being found inside 112 or 120.
    if (parts.size() < 2 || !counts || !Contains("," + applied + ",", Format(",{},", card->ID))) continue;
    const auto kind = static_cast<TbItemSubType2>(card->Subtype2);
    const bool timed = kind == TbItemSubType2::经验卡持续时间 || kind == TbItemSubType2::金币卡持续时间;
    // The second field is an end time in seconds for timed cards, and the number of fights left
    // for the others.
    const int64_t left = ToLong(parts[1]) - (timed ? SystemTime::syncTimeSecond() : 0);
    // A timed card still shows in its last second, with 0 left; one that counts fights needs at
    // least 1.
    if (left < (timed ? 0 : 1)) continue;
    Bonus& bonus = card->Is(TbItemSubType1::经验卡) ? experience : coins;
    bonus.lines +=
        Format("{}+{}%     {}\n", card->Name, card->Addition, timed ? TimeText(left) : Format("剩余{}局", left));
    // Cards hold whole percent, while totals are parts of one: 50 becomes 0.5, the same unit that
    // AddOthers adds.
    bonus.total += static_cast<float>(card->Addition) / 100;
  }
}

// Every day there is an hour or so that counts double. Empty outside of it.
std::string ActivityLine(float percent) {
  constexpr int DoubleActivity = 213;
  const auto row = std::ranges::find(GameCache::actConditions, DoubleActivity, &ActivityCondition::Type);
  if (row == GameCache::actConditions.end()) return {};
  const auto fields = Split(row->Param, ",");
  // Cut at both signs, so a span like 18:00:00-19:00:00 gives six numbers: the start from 0 on,
  // the end from 3 on.
  const auto times = Split(fields.size() > 3 ? fields[3] : "", "-:");
  if (times.size() != 6) return {};
  const auto second = [&](size_t i) { return ToInt(times[i]) * 3600 + ToInt(times[i + 1]) * 60 + ToInt(times[i + 2]); };
  const DateTime device = TimeAction::DeviceTime();
  // Time of day by the device's clock, in whole seconds, to compare with second(0) and second(3).
  // 18:00:00 is 64800.
  const auto now = std::chrono::floor<std::chrono::seconds>(device - std::chrono::floor<std::chrono::days>(device));
  if (now.count() < second(0) || now.count() > second(3)) return {};
  return Format("活动加成+{}%   {}\n", percent, TimeText(second(3) - now.count()));
}

// "kind,part;...": 0.1 is 10 %.
void AddOthers(const std::string& text, Bonus& bonus) {
  for (const std::string_view entry : Split(text, ";")) {
    const auto parts = Split(entry, ",");
    const auto type = static_cast<AdditionType>(ToInt(parts[0]));
    // Bonuses from items are left out, since AddCards has already counted the cards.
    if (parts.size() < 2 || type == AdditionType::道具加成) continue;
    const float part = ToFloat(parts[1]);
    bonus.lines += FightResultExp2::GetAdditionMsg(type, part);
    // Counts even when the line is empty, as for a kind without text or a double activity outside
    // of its hour.
    bonus.total += part;
  }
}

}  // namespace

// Only two kinds have a text; the rest give an empty line. The value is a part of one, so 0.1 is
// shown as 10.
std::string FightResultExp2::GetAdditionMsg(AdditionType type, float value) {
  std::string line;
  if (type == AdditionType::双倍活动加成) line = ActivityLine(value * 100);
  if (type == AdditionType::战队加成) line = Format("战队加成+{}%   \n", value * 100);
  Debuger::Log("{}_expaddStr:{}", EnumName(type), line);
  return line;
}

void FightResultExp2::GetAddition() {
  Bonus experience, coins;
  // Cards go first, so their lines stand above the others.
  AddCards(_content["addItemIds"].String(), experience, coins);
  AddOthers(_content["expadd"].String(), experience);
  AddOthers(_content["coinsadd"].String(), coins);
  for (const auto& [badge, key, name, bonus] : {std::tuple(View->ExAddition, "expadd", "经验加成", &experience),
                                                {View->MoneyAddition, "coinsadd", "金币加成", &coins}}) {
    // Both are needed: a bonus from cards alone stays hidden when _content lacks the key.
    badge->Object().SetActive(bonus->total != 0 && _content.Has(key));
    badge->Num->Set(Format("{}+{}%", name, bonus->total * 100));
    // Kept in the badge until OnPointDownSkill puts it into the panel and measures its height.
    badge->AddString = bonus->lines;
  }
}
