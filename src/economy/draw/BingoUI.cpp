/*
 * Draws numbered balls against the player's board. The state lies as text in RoleInfo, from which
 * LoadBingoItem and LoadBingoReward fill the board, the lines and ExchangeNum. Draw sends the
 * request, PrizeDraw plays the answer over several seconds, and EndReveal then loads the state as
 * it really is. Meanwhile `revealing` holds back pushes, so the board doesn't give the result
 * away. A draw that fails or is interrupted must also reach EndReveal, which frees the pushes and
 * the buttons.
 */
#include "economy/draw/BingoUI.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "economy/GetItemUI.h"
#include "economy/TishiBuyUI.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"

static const RegisterComponent<BingoItemMono> cell;
static const RegisterComponent<BingoLineMono> line;
static const RegisterComponent<BingoUIMono> view;
static const Screens::Is screen("BingoUI", [](int) { BingoUI::Show(); });

namespace {

constexpr int Ball = static_cast<int>(Item_ID::Bingo球);
constexpr Colour MarkedText = Colour::Bytes(218, 157, 57, 255), PlainText = Colour::Bytes(99, 124, 210, 255);

// Empty pieces are skipped: "3;17;" gives 3 and 17, and an empty text gives no numbers.
std::vector<int> Numbers(const std::string& text) {
  std::vector<int> numbers;
  for (const std::string_view number : Split(text, ";"))
    if (!number.empty()) numbers.push_back(ToInt(number));
  return numbers;
}
const RoleInfo& Me() { return *GameCache::GameUserInfo->roleInfo; }

void ShowBall(const BingoItemMono& box, int number, bool marked) {
  box.mNum->Set(std::to_string(number));
  box.mNum->SetColour(marked ? MarkedText : PlainText);
  box.mMarked->SetActive(marked);
}

}  // namespace

void BingoUI::Show() { Open("bingoui", {}, {.once = true}); }

void BingoUI::OnStarted() {
  View->Back->BindClick([this] {
    // Leaving in the middle of a reveal still shows what was won.
    won.ShowRest();
    CloseAnimation([this] { Close(); });
  });
  View->Leftwenhao->BindClick([this] { View->TextThshi->SetActive(true); });
  View->TextThshiRootClose->BindClick([this] { View->TextThshi->SetActive(false); });
  View->LeftBingo1->BindClick([this] { Draw(1); });
  View->LeftBingo5->BindClick([this] { Draw(5); });
  GameDelegateMgr::RegBingoChange(*this, [this](const Json&) {
    // A push that is skipped here isn't lost, since EndReveal loads the same data.
    if (!revealing) LoadBingoItem(), LoadBingoReward(), StarShowHide();
  });
  for (const Ref<BingoItemMono>& box : View->mBoxes) box->Object().SetActive(false);
  LoadBingoItem();
  LoadBingoReward();
  StarShowHide();
  OpenAnimation();
  Slides(View->mMenutf, {0, -100});
}

void BingoUI::LoadBingoItem() {
  const std::vector<int> board = Numbers(Me().bingo), marked = Numbers(Me().bingoinfo);
  for (size_t i = 0; i < View->mBoard.size(); ++i) {
    // Fields beyond the board's numbers are hidden, and PrizeDraw takes only active fields as part
    // of the board.
    View->mBoard[i]->Object().SetActive(i < board.size());
    if (i < board.size()) ShowBall(*View->mBoard[i], board[i], std::ranges::count(marked, board[i]));
  }
}

// "1,0;2,1": the rewards of this board, and whether they were won.
void BingoUI::LoadBingoReward() {
  constexpr size_t LinesOfABoard = 3;
  // A count of full lines, which hides the member of the same name within this method.
  size_t won = 0;
  for (const std::string_view entry : Split(Me().bingoreward, ";")) {
    const auto fields = Split(entry, ",");
    const BingoReward* const row = GameCache::BingoReward.Find(ToInt(fields[0]));
    // Positions count from 1. An unknown row gives -1, which as size_t is huge and fails the check
    // below, as does a position of 0.
    const auto place = static_cast<size_t>(row ? ToInt(row->Position) - 1 : -1);
    if (place >= View->mLines.size()) continue;
    const SexRewards both = ReadRewards({"Reward", row->Reward}, {.lenient = true});
    const std::vector<RewardShowData>& rewards = Role::Sex() == 1 ? both.man : both.woman;
    const bool isWon = fields.size() > 1 && ToInt(fields[1]) == 1;
    won += isWon;
    BingoLineMono& shown = *View->mLines[place];
    shown.mWon->SetActive(isWon);
    if (rewards.empty()) continue;
    shown.mItem->Refresh(rewards[0]);
    shown.mItem->BindClick([rewards] { GetItemUI::Preview(rewards); });
  }
  // One line won leaves 2 to go. The minimum keeps the unsigned result from wrapping if more than
  // three are marked.
  ExchangeNum = LinesOfABoard - std::min(won, LinesOfABoard);
}

void BingoUI::StarShowHide() {
  for (size_t i = 0; i < View->mStars.size(); ++i) View->mStars[i]->SetActive(i < ExchangeNum);
}

// A star flashes before it goes out, and the first one before all of them are back.
void BingoUI::GetRewardTime() {
  constexpr double Flash = 0.5;
  // ExchangeNum is already the new value here. With three stars, going from 3 to 2 flashes index
  // 2, the star about to go out; back at 3, the remainder is 0 and the first one flashes.
  EffectRecoveryManager::ShowOn(View->mStars[ExchangeNum % View->mStars.size()],
                                EffectRecoveryManager::GetEffectObject("get_icon_ef"));
  After(Flash, [this] { StarShowHide(); });
}

void BingoUI::SetButtonCanClick(bool on) {
  View->LeftBingo1->SetButtonEnable(on);
  View->LeftBingo5->SetButtonEnable(on);
}

void BingoUI::Draw(int count) {
  constexpr int Request = 5;
  // With too few balls nothing is sent, and the dialog that sells them opens instead.
  if (ItemFacts::Owned(Ball) < count) return TishiBuyUI::ShowItem(Ball);
  for (const Ref<BingoItemMono>& box : View->mBoxes) box->Object().SetActive(false);
  revealing = true;  // the board's push comes with the answer
  won.Await();
  ServerAPI::GiftOP(Request, "", count,
                    {*this, [this](const Reply& reply) {
                       // A refused draw still needs the end of the reveal, or later pushes would
                       // stay held back.
                       if (!reply) return EndReveal();
                       // The buttons stay off until EndReveal, so no second draw starts during the
                       // show.
                       SetButtonCanClick(false);
                       View->BGBgEff->SetActive(false);
                       revealing = true;  // also when he looked elsewhere meanwhile
                       Run(PrizeDraw(Numbers(reply["num"].String()), Numbers(reply["index"].String())));
                     }});
}

// The balls, one after the other; then the board with what they hit, and what was won.
Routine BingoUI::PrizeDraw(std::vector<int> numbers, std::vector<int> lines) {
  constexpr double EachBall = 0.6, EachMark = 0.3, EachLine = 1, All = 2;
  co_await Seconds(EachBall);
  for (size_t i = 0; i < numbers.size() && i < View->mBoxes.size(); ++i) {
    // A single ball takes the middle: with five boxes, index 2.
    const Ref<BingoItemMono> box = View->mBoxes[numbers.size() == 1 ? View->mBoxes.size() / 2 : i];
    // Fixed before the numbers roll, so the nine frames count towards the 0.6 seconds instead of
    // adding to them.
    const double shownAt = Time::Now() + EachBall;
    const Ref<SceneObject> light = EffectRecoveryManager::GetEffectObject("Light_xl_eff");
    box->Object().SetActive(true);
    Tween::MoveLocalY(box->Object(), 0, 0.4f).From(60).Ease(OutBack);
    EffectRecoveryManager::ShowOn(box->Object(), light);
    for (int jump = 1; jump <= 9; ++jump) {
      ShowBall(*box, jump, false);
      co_await NextFrame();
    }
    ShowBall(*box, numbers[i], false);
    co_await Until([shownAt] { return Time::Now() >= shownAt; });
    if (light) light->SetActive(false);
    // A ball is coloured as a hit if its number is on the board and not yet marked. This relies on
    // the board still being as it was before the draw.
    ShowBall(*box, numbers[i], std::ranges::any_of(View->mBoard, [&](const Ref<BingoItemMono>& field) {
      return field->Object().ActiveSelf() && !field->mMarked->ActiveSelf() && ToInt(field->mNum->text) == numbers[i];
    }));
  }
  View->BGBgEff->SetActive(true);
  // The marks use up part of these two seconds. Five hits take 1.5 and leave a wait of 0.5.
  double left = All;
  for (const int number : numbers)
    for (const Ref<BingoItemMono>& field : View->mBoard)
      if (field->Object().ActiveSelf() && ToInt(field->mNum->text) == number && !field->mMarked->ActiveSelf()) {
        EffectRecoveryManager::ShowOn(field->Object(), EffectRecoveryManager::GetEffectObject("OpenGift"));
        co_await Seconds(EachMark);
        left -= EachMark;
        ShowBall(*field, number, true);
      }
  co_await Seconds(left);
  // Lines count from 1 here too, and a place outside the board's lines is passed over.
  for (const int place : lines)
    if (const auto index = static_cast<size_t>(place - 1); index < View->mLines.size()) {
      EffectRecoveryManager::ShowOn(View->mLines[index]->Object(),
                                    EffectRecoveryManager::GetEffectObject("bingo_gold"));
      co_await Seconds(EachLine);
    }
  // What the lines bring comes first, then the board as it is now.
  won.ShowRest([self = Ref(this)] {
    if (self) self->EndReveal();
  });
}

void BingoUI::EndReveal() {
  revealing = false;
  View->BGBgEff->SetActive(true);
  LoadBingoItem();
  // LoadBingoReward overwrites ExchangeNum, so the old value is kept to see whether a star has to
  // change.
  const size_t before = ExchangeNum;
  LoadBingoReward();
  if (ExchangeNum != before) GetRewardTime();
  SetButtonCanClick(true);
  // This serves the ends that did not come through PrizeDraw's last step.
  won.ShowRest();
}

// A full-screen window that covered this one has ended what was going on.
void BingoUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  // Without this, a reveal that was cut off would leave pushes ignored and the buttons disabled.
  if (revealing) EndReveal();
}
