#include "economy/GetItemUI.h"

#include "economy/ItemPropertyUI.h"
#include "engine/base/log.h"
#include "engine/ui/widgets.h"
#include "net/SystemTime.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/UIService.h"

static const RegisterComponent<GetItemUIMono> view;
static const RegisterComponent<GetItemItemMono> tile;

static int DaysLeft(int64_t expiry) {
  constexpr float Day = 86400;
  const int64_t left = expiry - SystemTime::syncTimeSecond();
  return expiry > 0 && left > 0 ? Truncate(std::ceil(static_cast<float>(left) / Day)) : 0;
}

void GetItemUI::Show(const std::vector<RoleItem>& itemArr, std::function<void()> callBack, bool isGet,
                     const std::string& tishimsg, const std::string& okStr) {
  std::vector<Tile> tiles;
  for (const RoleItem& item : itemArr) tiles.push_back({item.itemId, item.num, DaysLeft(item.expiretime)});
  ShowTiles(tiles, {isGet, tishimsg, okStr}, std::move(callBack));
}

void GetItemUI::Show(const Json::Array& itemArr, std::function<void()> callBack, bool isGet) {
  std::vector<Tile> tiles;
  for (const Json& item : itemArr)
    if (item.Has("id")) tiles.push_back({item["id"].Int(), item["n"].Int(), item["t"].Int()});
  ShowTiles(tiles, {isGet}, std::move(callBack));
}

void GetItemUI::ShowTiles(const std::vector<Tile>& tiles, Look look, std::function<void()> callBack) {
  std::vector<Tile> known;
  for (const Tile& tile : tiles) {
    if (ItemFacts::Exists(tile.itemId))
      known.push_back(tile);
    else
      LogError("不存在该物品：{}", tile.itemId);
  }
  if (known.empty()) return;
  Open("getitem", [=](GetItemUI& window) {
    window.list = known;
    window.look = look;
    window.callBack = callBack;
  });
}

void GetItemUI::OnStarted() {
  GetItemEffObj = EffectRecoveryManager::GetEffectGameObject("Get_ui");
  if (GetItemEffObj) {
    GetItemEffObj->SetParent(Object(), Keep::Local);
    GetItemEffObj->SetActive(look.isGet);
  }
  View->mTitleGet->SetActive(look.isGet);
  View->mTitleLook->SetActive(!look.isGet);
  if (!look.isGet && !look.tishiMsg.empty()) View->mTishiText->Set(look.tishiMsg);
  View->mOkStr->Set(look.okStr);
  View->mSureBtn->BindClick([this] { Confirm(); }, true, true);
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *this, "getitemitem", [this](std::shared_ptr<SceneObject> source) { ShowItems(*source); });
}

void GetItemUI::ShowItems(const SceneObject& source) {
  for (const Tile& tile : list)
    SceneObject::Copy(source, View->mContent)->Get<GetItemItemMono>()->Refresh(tile.itemId, tile.count, tile.days);
  // More than fit into the band can be scrolled to.
  const Ref<ScrollView> scroll = View->mContent->GetAbove<ScrollView>();
  const float width = source.GetRect()->Size().x + View->mContent->Get<Layout>()->spacing.x;
  scroll->content->SetHeight(scroll->viewport->Size().y);
  scroll->content->SetWidth(std::max(scroll->viewport->Size().x, width * static_cast<float>(list.size())));
}

void GetItemUI::Confirm() {
  if (GetItemEffObj) GetItemEffObj->SetActive(false);
  Close();
  if (callBack) callBack();
}

void GetItemItemMono::Refresh(int vItemId, int vtargetNum, int vTime) {
  constexpr int DigitStyle = 2;
  const bool worn = ItemFacts::IsEquipment(vItemId), isForEver = worn && vTime < 1;
  mItemName->Set(ItemFacts::Name(vItemId));
  forever->SetShow(isForEver);
  mItemTime->SetShow(!isForEver);
  if (!isForEver)
    UIService::GetNumberSpriteName2(worn ? Format("{}d", vTime) : Format("X{}", vtargetNum), mItemTime->Object(),
                                    DigitStyle);
  const int owned = ItemFacts::Owned(vItemId);
  mCurNum->Set(owned < vtargetNum ? Format("<color=#FFEB7BFF>{}</color>", owned) : std::to_string(owned));
  mTargetNum->Set(std::to_string(vtargetNum));
  if (auto icon = ItemFacts::Icon(vItemId)) mItemIamge->SetSprite(std::move(icon));
  BinkClick(vItemId);
}

void GetItemItemMono::BinkClick(int vItemId) {
  Object().GetOrAdd<UIWrapper>()->BindClick([vItemId] { ItemPropertyUI::Show(vItemId); });
}
