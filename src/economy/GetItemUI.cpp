/*
 * Shows items in a window, either as just received or merely to look at. The public calls turn
 * their input into tiles, ShowTiles drops unknown items and lets received ones wait for OpenGift,
 * and OpenWith opens a window or adds to the one that is there. OnStarted fills the view from the
 * list, and Confirm closes it and runs the callback.
 */
#include "economy/GetItemUI.h"

#include "core/SystemTime.h"
#include "engine/base/log.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/OpenGift.h"
#include "ui/ShowItemBaseMono.h"

static const RegisterComponent<GetItemUIMono> view;
// Lives as long as the program, and so does the listener below; it must stand before listens,
// which uses it.
static const Scope always;
static const bool listens = [] {
  FightLinkUtil::Received.Add(always, [](const std::vector<Json>& items) { GetItemUI::Show(items, {}, true); });
  return true;
}();

// Rounds up, so a begun day counts: 90000 seconds left are 2 days. No expiry and one that has
// passed both give 0.
static int DaysLeft(int64_t expiry) {
  constexpr float Day = 86400;
  const int64_t left = expiry - SystemTime::syncTimeSecond();
  return expiry > 0 && left > 0 ? Truncate(std::ceil(static_cast<float>(left) / Day)) : 0;
}

void GetItemUI::Show(const std::vector<RoleItem>& itemArr, std::function<void()> callBack, bool isGet,
                     const std::string& tishimsg, const std::string& okStr) {
  std::vector<RewardShowData> tiles;
  for (const RoleItem& item : itemArr) tiles.push_back({item.itemId, item.num, DaysLeft(item.expiretime)});
  ShowTiles(std::move(tiles), {isGet, tishimsg, okStr}, std::move(callBack));
}

void GetItemUI::Show(const Json::Array& itemArr, std::function<void()> callBack, bool isGet) {
  std::vector<RewardShowData> tiles;
  // Entries without an id are skipped; "t" is taken as the tile's time without conversion.
  for (const Json& item : itemArr)
    if (item.Has("id")) tiles.push_back({item["id"].Int(), item["n"].Int(), item["t"].Int()});
  ShowTiles(std::move(tiles), {isGet}, std::move(callBack));
}

void GetItemUI::ShowRewards(std::vector<RewardShowData> rewards, bool isGet, std::function<void()> callBack) {
  ShowTiles(std::move(rewards), {isGet}, std::move(callBack));
}

void GetItemUI::ShowTiles(std::vector<RewardShowData> tiles, Look look, std::function<void()> callBack) {
  std::erase_if(tiles, [](const RewardShowData& tile) {
    if (ItemFacts::Exists(tile.ItemId)) return false;
    LogError("不存在该物品：{}", tile.ItemId);
    return true;
  });
  // With nothing left to show, no window opens and callBack is not called.
  if (tiles.empty()) return;
  if (!look.isGet) return OpenWith(std::move(tiles), std::move(look), std::move(callBack));
  // Copies everything, since the function may outlive this call.
  OpenGift::Then([=] { OpenWith(tiles, look, callBack); });
}

void GetItemUI::OpenWith(std::vector<RewardShowData> tiles, Look look, std::function<void()> callBack) {
  // What comes together is shown together.
  static std::vector<RewardShowData> waiting;
  // Only received items without a callback share a window, and only if an open one is of the same
  // kind. A callback belongs to its own window's confirmation, so such windows stay apart.
  const bool joins = look.isGet && !callBack && (!Instance || (Instance->look.isGet && !Instance->callBack));
  if (!joins)
    return Open("getitem", [=](GetItemUI& window) {
      window.list = tiles;
      window.look = look;
      window.callBack = callBack;
    });
  waiting.insert(waiting.end(), tiles.begin(), tiles.end());
  Open("getitem",
       [=](GetItemUI& window) {
         window.look = look;
         // Takes all that is waiting and empties it, so that no tile is added twice.
         window.Add(std::exchange(waiting, {}));
       },
       {.once = true});
}

void GetItemUI::Add(const std::vector<RewardShowData>& more) {
  for (const RewardShowData& tile : more) {
    const auto same = std::ranges::find_if(list, [&](const RewardShowData& other) {
      // Only tiles without a time limit are added up, 3 and 2 of an item making 5; limited ones
      // may end on different days and keep their own tiles.
      return tile.ItemId == other.ItemId && tile.ItemTime < 1 && other.ItemTime < 1;
    });
    same == list.end() ? list.push_back(tile) : void(same->ItemNum += tile.ItemNum);
  }
  // Before OnStarted the list only grows; OnStarted then shows it whole.
  if (isStarted) Fill();
}

void GetItemUI::Fill() {
  FillRewards(View->mContent, list);
  OfferToWear();
}

// A single new thing to wear needn't be looked for in the bag.
void GetItemUI::OfferToWear() {
  constexpr int Wear = 2;
  constexpr float Aside = 108;
  const bool wearable = look.isGet && list.size() == 1 && ItemFacts::IsWearable(list.front().ItemId);
  View->mWearBtn->SetShow(wearable);
  Rect& sure = *View->mSureBtn->Object().GetRect();
  // Makes room for the second button, and returns to the middle when another item joins and the
  // offer is withdrawn.
  sure.SetAnchoredPosition({wearable ? -Aside : 0, sure.AnchoredPosition().y});
  if (!wearable) return;
  // Takes the item's number by value, so the handler does not depend on the list later on.
  View->mWearBtn->BindClick([this, item = list.front().ItemId] {
    ServerAPI::ItemOp(Wear, item, 0, 0);
    Confirm();
  });
}

void GetItemUI::OnStarted() {
  GetItemEffObj = EffectRecoveryManager::GetEffectObject("Get_ui");
  // The effect may be unavailable; the window works without it.
  if (GetItemEffObj) {
    GetItemEffObj->SetParent(Object(), Keep::Local);
    GetItemEffObj->SetActive(look.isGet);
  }
  View->mTitleGet->SetActive(look.isGet);
  View->mTitleLook->SetActive(!look.isGet);
  if (!look.isGet && !look.tishiMsg.empty()) View->mTishiText->Set(look.tishiMsg);
  View->mOkStr->Set(look.okStr);
  View->mSureBtn->BindClick([this] { Confirm(); }, true, true);
  Fill();
  // From here on Add refreshes the view itself.
  isStarted = true;
}

void GetItemUI::Confirm() {
  if (GetItemEffObj) GetItemEffObj->SetActive(false);
  Close();
  if (callBack) callBack();
}
