/*
 * Shows how far the player is from the next grade, offers diamonds, and has a page with a gift for
 * each grade. OnStarted registers one redraw for changes of currency and config and runs it once
 * itself; it refills the head and the pages, but not the offers, which don't depend on the role.
 * The pages lie side by side in mPages: OnCreateVipPre sets their count, and TurnTo keeps `page`
 * within it and moves the row.
 */
#include "events/VipUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "economy/RechargeUI.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"
#include "events/Goals.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/OpenGift.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"

static const RegisterComponent<VipPageMono> grade;
static const RegisterComponent<VipUIMono> view;
static const Screens::Is screen("VipUI", [](int) { VipUI::Show(); });

static constexpr float PageWidth = 620;

void VipUI::Show() { Open("vipui", {}, {.once = true}); }

void VipUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseByScale([this] { Close(); }); });
  const auto draw = [this] { OnRefreshCurVipLvInfo(), OnCreateVipPre(); };
  GameDelegateMgr::RegCurrencyChange(*this, draw);
  GameDelegateMgr::RegConfigChange(*this, draw);
  draw();
  OnCreateRecharge();
  BindSwipes();
  View->mTabs->Open({});
  OpenByScale();
}

void VipUI::OnCreateRecharge() {
  std::vector<GoldShop> offers(GameCache::GoldShopDatas.begin(), GameCache::GoldShopDatas.end());
  const auto count = static_cast<int>(offers.size());
  View->mGold->SetOnInitializeItem([offers = std::move(offers)](const Ref<SceneObject>& node, int index) {
    const auto place = static_cast<size_t>(index);
    RechargeItemMono& card = *node->Get<RechargeItemMono>();
    // The card at index 2 shows three diamonds, those at 0, 1 and 2.
    for (size_t i = 0; i < card.mDiamonds.size(); ++i) card.mDiamonds[i]->SetActive(i <= place);
    OnRefreshVIPItemInfo(offers[place], card);
  });
  View->mGold->Init(count);
}

void VipUI::OnRefreshVIPItemInfo(const GoldShop& offer, RechargeItemMono& card) {
  card.NumShow->Set(Format("+{}", offer.Num));
  // The price comes from the amount, ten diamonds to one yuan: 60 reads ¥6.
  card.Price->Set(Format("¥{}", offer.Num / 10));
  card.DoubleImg->SetActive(false);
  card.mGift->Set("");
  card.BayBtn->BindClick([id = offer.ID] {
    FightLinkUtil::Send("BuyGold", Json::Of({{"gsid", id}}), [](const Reply&) {});  // diamonds come with a push
  });
}

void VipUI::OnRefreshCurVipLvInfo() {
  const std::vector<Goal> grades = VipGifts();
  const RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  const int paid = social.buy;
  // At grade 3 with 450 paid, this finds the grade with id 4; if that asks for 600, 150 are
  // missing and the bar stands at 0.75. `highest` keeps the lines below from reading `next` at the
  // end of the list.
  const auto next = std::ranges::find(grades, social.vip + 1, &Goal::id);
  const bool highest = next == grades.end();
  if (highest) Debuger::LogError("Vip表数据缺失");
  View->mLevel->Set(Format("V{}", social.vip));
  View->mNextLevel->Set(Format("V{}", highest ? social.vip : social.vip + 1));
  View->mNeed->Set(highest ? std::string("已达到最大等级")
                           : Format("再充值{}钻石可升级到V特权{}", next->aim - paid, next->id));
  View->mPaid->Set(highest ? Format("{}/-", paid) : Format("{}/{}", paid, next->aim));
  View->mFilled->SetFill(highest ? 1 : static_cast<float>(paid) / static_cast<float>(next->aim));
}

void VipUI::OnCreateVipPre() {
  const std::vector<Goal> grades = VipGifts();
  maxPage = static_cast<int>(grades.size());
  for (size_t i = 0; i < grades.size(); ++i) {
    // Copies the first page only when there are too few, so a redraw reuses those that stand. One
    // page must be there from the start.
    if (i == View->mPages->ChildCount()) SceneObject::Copy(*View->mPages->Child(0), View->mPages);
    SceneObject& shown = *View->mPages->Child(i);
    shown.GetRect()->SetAnchoredPosition({PageWidth * static_cast<float>(i), 0});
    OnRefreshPerItemInfo(*shown.Get<VipPageMono>(), grades[i]);
  }
}

void VipUI::OnRefreshPerItemInfo(VipPageMono& shown, const Goal& grade) {
  shown.CurLV->Set(Format("V{}", grade.id));
  shown.CurLVRequire->Set(Format("累充{}钻石就可获得", grade.aim));
  const auto brings = Split(grade.text, ",");
  for (size_t i = 0; i < shown.InfoItem.size(); ++i) {
    shown.InfoItem[i]->SetShow(i < brings.size());
    if (i < brings.size()) (*shown.InfoItem[i])["Text"]->SetText(brings[i]);
  }
  FillRewards(shown.mInside, grade.rewards);
  shown.VipBox->SetActive(!grade.claimed);
  shown.Eff->SetActive(GameCache::GameUserInfo->roleSocial->vip >= grade.id);
  // OpenGift::On is called at the press, and what it gives runs with the reply; the box is hidden
  // after that.
  shown.OpenBtn->BindClick([box = shown.VipBox, id = grade.id] {
    FightLinkUtil::Send("GetVipPackage", Json::Of({{"grade", id}}),
                        Says("领取成功！", {*box, [box, fly = OpenGift::On(box)](const Reply& reply) {
                                              fly(reply);
                                              box->SetActive(false);
                                            }}));
  });
}

// Pages follow the finger. One that still moves when it goes turns a page; else the nearest one stays.
void VipUI::BindSwipes() {
  constexpr double StillMoves = 0.1;  // seconds ago
  View->Leftbtn->BindClick([this] { TurnTo(page - 1); });
  View->Rightbtn->BindClick([this] { TurnTo(page + 1); });
  View->mSwipe->DragEvent.Add(*this, [this](const PointerEvent& event) {
    Rect& pages = *View->mPages->GetRect();
    // The finger moves in pixels, the pages in units: 200 pixels at 2 per unit shift them by 100.
    pages.SetAnchoredPosition(pages.AnchoredPosition() + Vec2(event.moved.x / Interface::PixelsPerUnit(), 0));
    way = event.moved.x;
    movedAt = Time::Real();
  });
  View->mSwipe->EndDragEvent.Add(*this, [this](const PointerEvent&) {
    // An x of -992 is page 1.6 and comes to ceil(1.1) = 2. Exactly half way, at 1.5, the lower
    // page is taken.
    const float place = -View->mPages->GetRect()->AnchoredPosition().x / PageWidth;
    if (Time::Real() - movedAt > StillMoves || way == 0) return TurnTo(Truncate(std::ceil(place - 0.5f)));
    // `page` doesn't change during a drag, so a flick turns one page from where it began, however
    // far it went. A finger going left brings the next page.
    TurnTo(way < 0 ? page + 1 : page - 1);
  });
}

void VipUI::TurnTo(int next) {
  // Without grades maxPage is 0; the inner max then keeps the upper bound at 0, as std::clamp
  // needs one that isn't below the lower.
  page = std::clamp(next, 0, std::max(0, maxPage - 1));
  Tween::MoveAnchored(View->mPages,
                      {-PageWidth * static_cast<float>(page), View->mPages->GetRect()->AnchoredPosition().y}, 0.3f);
}
