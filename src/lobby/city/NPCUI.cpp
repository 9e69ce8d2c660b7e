/*
 * Pages through what a helper says and chooses the cat's lines by level, weekday and a group that
 * alternates. Show hands the window its speaker and lines, OnStarted puts up the first one, and
 * ChangeContent moves on until none is left. Group is static, so the turn of the two groups
 * outlasts a single window.
 */
#include "lobby/city/NPCUI.h"

#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "lobby/city/NPCController.h"
#include "ui/AudioManager.h"

namespace {

struct Tip {
  int level;         // from which on it is told, until the next one that is reached
  const char* days;  // of the week
  int group;
  const char* text;
};
// Levels have to rise down the table, because LinesFor keeps the last one that fits. Groups can
// only be 1 and 2, since the change is reckoned as 3 - group.
constexpr Tip ContentGroup[] = {
    {1, "12345", 1,
     "呼（这家伙看起来在打盹，睡得可真香呢）。oh，boy，新来的家伙们，完全就是一副雏鸟的样子啊。没有战友的帮助，他们怎么"
     "可能得到战斗的胜利呢。"},
    {1, "12345", 1,
     "对了，我可不能忘了，Brannok今天进货了！一些趁手的精装武器，Level3级的银制刷子，轻轻一抹就能激起一片浪花，我得赶紧"
     "去瞧瞧。"},
    {1, "12346", 2, "我觉得这次欧洲杯，澳大利亚队能获得最终的胜利！"},
    {1, "67", 1, "又到了周末嗨皮ing！都市里的宝宝们蠢蠢欲动呢，我得赶快去参加战阶比赛，今天是打响战役的最佳时刻！"},
    {2, "12345", 1,
     "呼（正在打呼噜，还伴随着肚皮一颠一颠的）这么阳光灿烂的日子里的打盹，真是享受呀。最近涂鸦塔里的比赛越来越有意思了"
     "，看来他们学会了许多呀。不过距离成熟起来的样子，还差得很远呢。"},
    {2, "12345", 1,
     "这些海星天生就具备隐藏自己的能力。处于<color=#FFB90F>变身状态</color>下，不仅能<color=#FFB90F>回复染料</"
     "color>，也会让它们的移动速度将会更加迅速。"},
    {2, "12345", 1,
     "它们不但能在<color=#FFB90F>变身状态</"
     "color>下，穿越围栏，获得更短的作战路线。还能在已方的<color=#FFB90F>染料内爬墙</"
     "color>，或跳上高台，利用地形的优势攻击敌人。"},
    {2, "12345", 2, "睡觉的时候总感觉怪怪的，好像被什么东西一直盯着，是不是有人想害我呀！"},
    {2, "67", 1, "（又到了周末嗨皮ing！你们说是海星飞翔队能获胜还是勇士水手队能获胜呢？）"},
    {3, "12345", 1,
     "呼（它正在打呼噜，它的耳朵还会伴随着颤抖）看到这些宝宝正在茁壮成长，我还是很开心呢，不会想成为一个熟练的猎手，还"
     "有许多路得走。"},
    {3, "12345", 1,
     "首先得利用生理优势，快速的到达作战地图的中心位置，这样才能抢夺得有利地点呢。什么是生理优势？好好去温习功课！"},
    {3, "12345", 1,
     "在地面上，躲避敌人的染料也非常的重要，因为<color=#FFB90F>在敌人的染料里移动速度会下降</color>，举步难行。"},
    {5, "12345", 1,
     "现在的宝宝，都会点击手雷来实现范围的伤害了，但这还远远不够，要常常使用<color=#FFB90F>屏幕右上角</"
     "color>的“<color=#FFB90F>特殊技能</"
     "color>”才行。它能帮你快速击杀对手，或者逃脱对手的袭击。当然你需要满足能量值，能量蓄满后屏幕右上角会有<color=#"
     "FFB90F>转动提示</color>。"},
    {5, "12345", 1,
     "为了夺得不同战斗的胜利，海星们当然是需要各式各样的武器了，总有一些武器在特殊的场合让你用得更顺心。"},
    {5, "12345", 2, "有一个秘密一直藏在我的心里，其实角落里的自动售货机是坏的，你不用投币，用力拍一拍就能掉出可乐。"},
    {5, "67", 1,
     "今天是周末，都市里有好多宝宝呢。有许多人坐在围栏上面，连长椅都坐满了。商店里也有许多许多的人，它们是在购买最新的"
     "武器吗？"},
};

}  // namespace

// Only the highest level reached counts, not those below it: level 4 on a Wednesday gets the three
// weekday lines of level 3. At level 2 on a Tuesday, group 1 gives three lines and turns the group
// to 2, and the next call gives the single line of group 2 and turns it back. Below level 1
// nothing fits.
std::vector<std::string_view> NPCUI::LinesFor(int level, int day, int& group) {
  int reached = 0;
  for (const Tip& tip : ContentGroup)
    if (tip.level <= level) reached = tip.level;
  std::vector<std::string_view> lines;
  bool others = false;
  for (const Tip& tip : ContentGroup) {
    if (tip.level != reached || !Contains(tip.days, std::to_string(day))) continue;
    if (tip.group == group)
      lines.emplace_back(tip.text);
    else
      others = true;
  }
  if (others) group = 3 - group;
  return lines;
}

void NPCUI::Show(const Ref<NPCController>& npcController, std::vector<std::string_view> lines) {
  Open("npcui",
       [=](NPCUI& window) {
         window.NpcController = npcController;
         window._currentContent = lines;
       },
       {.once = true});
}

std::vector<std::string_view> NPCUI::Tips() {
  // The device's clock decides the day. The ISO numbering, Monday 1 to Sunday 7, matches the
  // digits in the table.
  const auto today = std::chrono::weekday(std::chrono::floor<std::chrono::days>(TimeAction::DeviceTime()));
  const int level = GameCache::GameUserInfo->roleInfo->level, day = static_cast<int>(today.iso_encoding());
  // This call may already change Group. At level 2 on a Saturday with Group 2 it finds nothing and
  // sets Group to 1, so that the second call finds the weekend line.
  const std::vector<std::string_view> tips = LinesFor(level, day, Group);
  return tips.empty() ? LinesFor(level, day, Group) : tips;  // perhaps only the other group has something for today
}

void NPCUI::OnStarted() {
  UIWrapper& window = *Window();
  for (const char* const button : {"Close", "Guider/Close"}) window[button]->BindClick([this] { LeaveNpc(); });
  window["Guider/Next"]->BindClick([this] { ChangeContent(); });
  ChangeContent();
}

// With no lines at all the first call already ends the talk. For the cat only the text panel goes
// and the window stays, for others the whole window closes.
void NPCUI::ChangeContent() {
  UIWrapper& guider = *(*Window())["Guider"];
  const bool isCat = NpcController->Row().Type == NPCController::Cat;
  // One may go on looking at the cat; who has shown something is done.
  if (idx >= _currentContent.size()) return isCat ? guider.Hide() : LeaveNpc();
  // The sounds alternate with the lines, so idx is read here before the next statement raises it.
  if (isCat) AudioManager::PlayAudio(idx % 2 ? AudioName::猫二 : AudioName::猫一);
  guider["TalkBG/Desc"]->SetText(_currentContent[idx++]);
}

void NPCUI::LeaveNpc() {
  // The figure may be gone by now, and the window still has to close.
  if (NpcController) NpcController->LeaveNpc();
  Close();
}
