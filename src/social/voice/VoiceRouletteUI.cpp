/*
 * Lets the player listen to voice lines, buy them and put up to three into slots. Refresh flattens
 * the groups into shown, a heading followed by its lines unless folded, and the list draws its
 * cells from that. Equip only sends a request; the voice and item events lead back to Refresh,
 * which redraws rows and slots from the cached data. Listening runs through one shared audio
 * source, with heard as the timer that clears the mark at the end.
 */
#include "social/voice/VoiceRouletteUI.h"

#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/audio/audio.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/Msg.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<VoiceItemMono> row;
const RegisterComponent<VoiceRouletteUIMono> view;
const Screens::Is screen("VoiceRouletteUI", [](int) { VoiceRouletteUI::Show(); });

// Groups, GroupNames and isFolded share one index, so a new group has to be added to each at the
// same position.
constexpr int VoiceLine = 107, Groups[] = {10701, 10702, 10703};
constexpr const char* GroupNames[] = {"进攻", "防守", "嘲讽"};
constexpr int ForBoth = 3, PutOn = 3, TakeOff = 4, Help = 115;

// Null also for a line whose count is 0 or whose time has run out, so such a line is offered for
// sale again.
const RoleItem* Owned(int line) {
  const RoleItem* const held = GameCache::GameUserInfo->FindItem(line);
  return held && held->num > 0 && !held->Expired(SystemTime::syncTimeSecond()) ? held : nullptr;
}

// Counts whole characters and not bytes, so a Chinese character is never cut in half. Six
// characters with a limit of 5 become five and three dots.
std::string Short(const std::string& text, size_t most) {
  const std::u32string letters = ToCodepoints(text);
  return letters.size() <= most ? text : FromCodepoints(letters.substr(0, most)) + "...";
}

}  // namespace

// 0 marks a free slot. Empty parts take up none: "12;;15" gives 12, 15, 0. Anything beyond three
// is ignored.
std::array<int, 3> VoiceRouletteUI::Equipped() {
  std::array<int, 3> lines{};
  size_t slot = 0;
  for (const std::string_view line : Split(GameCache::GameUserInfo->roleInfo->voices, ";"))
    if (!line.empty() && slot < lines.size()) lines[slot++] = ToInt(line);
  return lines;
}

std::vector<const Item*> VoiceRouletteUI::Lines(int group) const {
  std::vector<const Item*> lines;
  for (const Item& item : GameCache::Items)
    if (item.Subtype1 == VoiceLine && item.Subtype2 == group && (item.Sex == ForBoth || item.Sex == Role::Sex()))
      lines.push_back(&item);
  // Owned lines come first, then those bought in this window in the order of buying, then by
  // number. With 10 and 30 owned and 20 just bought the order is 10, 30, 20, followed by the lines
  // not owned.
  std::ranges::sort(lines, {}, [this](const Item* line) {
    const auto newest = std::ranges::find(bought, line->ID);
    return std::tuple(!Owned(line->ID), newest == bought.end() ? 0 : newest - bought.begin() + 1, line->ID);
  });
  return lines;
}

void VoiceRouletteUI::Show() { Open("voicerouletteui", {}, {.once = true}); }

void VoiceRouletteUI::OnStarted() {
  OpenAnimation();
  Slides(View->InfoTrf->Object(), {400, 0});
  View->Back->BindClick([this] {
    // The source does not belong to this window, so the sound would play on after closing.
    LiveForEver::Instance->AudioSource->Stop();
    CloseAnimation([this] { Close(); });
  });
  View->Wenhao->BindClick([] { RuleTishiUI::Show(Help); });
  View->InfoScrollViewViewportContent->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    const Row& row = shown[static_cast<size_t>(index)];
    VoiceItemMono& cell = *item->Get<VoiceItemMono>();
    cell.mTop->SetShow(!row.line);
    cell.mLine->SetActive(row.line != nullptr);
    row.line ? Fill(cell, *row.line) : FillTop(cell, row.group);
  });
  GameDelegateMgr::RegVoiceChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegItemChange(*this, [this](const std::vector<RoleItem>&) {
    // voiceShop holds the line the shop was opened for. It is cleared in the same step, so a
    // purchase is noted once, and other item changes leave it waiting.
    if (voiceShop && Owned(voiceShop)) bought.push_back(std::exchange(voiceShop, 0));
    Refresh();
  });
  Refresh();
}

// Marks are drawn from what the server has told, not from what was asked for.
void VoiceRouletteUI::Refresh() {
  shown.clear();
  for (size_t group = 0; group < std::size(Groups); ++group) {
    // The heading goes in even when the group is folded; without it there would be nothing to
    // unfold the group with.
    shown.push_back({group});
    if (isFolded[group]) continue;
    for (const Item* const line : Lines(Groups[group])) shown.push_back({group, line});
  }
  View->InfoScrollViewViewportContent->Init(static_cast<int>(shown.size()));
  RefreshEquipVoice();
}

void VoiceRouletteUI::RefreshEquipVoice() {
  const auto equipped = Equipped();
  for (size_t i = 0; i < equipped.size(); ++i) {
    UIWrapper& slot = *View->mSlots[i];
    const Item* const line = Item::GetItemByID(equipped[i]);
    // One limit for each slot, in the order of mSlots.
    constexpr size_t Letters[] = {5, 10, 5};
    slot["Text"]->SetShow(line != nullptr);
    if (line) slot["Text"]->SetText(Short(line->Desc, Letters[i]));
    // Bound anew on each refresh, because the click keeps the line that was in the slot when it
    // was drawn.
    slot.BindClick([this, line, i] {
      if (!line) {
        LiveForEver::Instance->AudioSource->Stop();
        Mark(None);
        return Msg::ShowMsgErr("还没装备语音!");
      }
      // Shows the line's group in the list first, so the player sees where the line comes from
      // while it plays.
      Fold(static_cast<size_t>(std::ranges::find(Groups, line->Subtype2) - Groups), false);
      Listen(*line, static_cast<int>(i));
    });
  }
}

// One that unfolds comes to the top.
void VoiceRouletteUI::Fold(size_t group, bool folded) {
  isFolded[group] = folded;
  Refresh();
  if (folded) return;
  // Searched after Refresh, since folding shifts the rows. The first row of a group is its
  // heading, so that one is scrolled to.
  const auto top = std::ranges::find(shown, group, &Row::group);
  View->InfoScrollViewViewportContent->ScrollTo(static_cast<int>(top - shown.begin()));
}

void VoiceRouletteUI::FillTop(VoiceItemMono& row, size_t group) {
  (*row.mTop)["Text"]->SetText(GroupNames[group]);
  row.TopXLBtnImage1->SetActive(!isFolded[group]);
  row.TopXLBtnImage2->SetActive(isFolded[group]);
  row.mTop->BindClick([this, group] { Fold(group, !isFolded[group]); });
}

void VoiceRouletteUI::Fill(VoiceItemMono& row, const Item& line) {
  constexpr Colour Own(3 / 255.0f, 171 / 255.0f, 204 / 255.0f), Others(27 / 255.0f, 36 / 255.0f, 71 / 255.0f);
  const RoleItem* const owned = Owned(line.ID);
  const bool isOn = std::ranges::count(Equipped(), line.ID) > 0;
  row.mText->Set(Short(line.Desc, 10));
  row.mText->SetColour(owned ? Own : Others);
  // An expiretime of 0 means no end; it is passed on as 0 left, which hides the clock.
  ShowExpiry(row, owned && owned->expiretime > 0 ? owned->expiretime - SystemTime::syncTimeSecond() : 0);
  row.SelTog->SetActive(isOn);
  row.mToggle->BindClick([this, id = line.ID, isOn] { Equip(id, !isOn); });
  row.mLine->GetOrAdd<UIWrapper>()->BindClick([this, &line, owned] {
    // Remembers the line for the item event and hands the same number to the shop. The line is
    // played as well, so one can hear it before buying.
    if (!owned) Screens::Open("TishiBuyUI", voiceShop = line.ID);
    Listen(line);
  });
}

void VoiceRouletteUI::ShowExpiry(const VoiceItemMono& row, int64_t left) {
  constexpr int64_t Hour = 3600, Day = 24 * Hour;
  constexpr Colour Plenty(0.2f, 0.72f, 0.36f), Soon(1, 0.18f, 0.3f);
  // The clock shows only on the last day. Six hours left fill a quarter of it in green; below five
  // hours it turns red.
  const bool ends = left > 0 && left < Day;
  row.WillExpire->SetShow(ends);
  // Cells are filled again for other lines, so a hint left open has to be closed here.
  row.Tishi->Object().Parent()->SetActive(false);
  if (!ends) return;
  const Colour colour = left < 5 * Hour ? Soon : Plenty;
  row.Value->SetFill(static_cast<float>(left) / Day);
  row.Value->SetColour(colour);
  row.Tishi->SetColour(colour);
  row.WillExpire->BindClick([tip = row.Tishi->Object().Parent()] {
    tip->SetActive(true);
    ::After(*tip, 1, [tip] { tip->SetActive(false); });
  });
}

void VoiceRouletteUI::Listen(const Item& line, int slot) {
  const Ref<AudioSource> source = LiveForEver::Instance->AudioSource;
  source->Stop();
  Mark(slot);
  AudioManager::PlayAudio(line.FuncParam, source, [window = Ref(this)](float seconds) {
    if (!window) return;
    // Ends the timer of an earlier line, which would otherwise clear the mark of this one too
    // soon.
    window->heard.Stop();
    window->heard = ::After(*window, seconds, [window] { window->Mark(None); });
  });
}

void VoiceRouletteUI::Mark(int slot) {
  // A new mark cancels the pending clearing of the old one. None matches no slot, so every mark
  // goes out.
  heard.Stop();
  for (int i = 0; const Ref<UIWrapper>& each : View->mSlots) (*each)["SelImg"]->SetShow(i++ == slot);
  (*Window())["EquipedVoice/Btn/SelImg"]->SetShow(slot != None);
}

void VoiceRouletteUI::Equip(int line, bool on) {
  const auto equipped = Equipped();
  if (on && !Owned(line)) return Msg::ShowMsgErr("您未购买这个语音!");
  // Putting on looks for the first free slot, taking off for the line itself. With 12, 0, 15 a new
  // line goes to slot 1, and taking off 15 names slot 2.
  const auto* const slot = std::ranges::find(equipped, on ? 0 : line);
  if (slot == equipped.end()) return Msg::ShowMsgErr("您的语音装备已满，请先卸下部分语音，然后尝试再次装备!");
  ServerAPI::ItemOp(on ? PutOn : TakeOff, line, 0, static_cast<int>(slot - equipped.begin()));
}
