/*
 * Shows two rankings on tabs, each asked from the server once and then kept in rankings for as
 * long as the window lives. ShowTab draws what is known and asks if needed, Fill spreads the
 * current ranking over the list, the own row and the podium, and Choose marks one player and loads
 * the figure. Rows and clicks read rankings[tab] at the moment they run, so tab and the list's
 * length have to change together.
 */
#include "social/rank/RankingList.h"

#include "data/FunctionOpenData.h"
#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/CharacterModel.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/EmptyList.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/UIService.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RankItemsMono> row;
const RegisterComponent<RankingListMono> view;
const Screens::Is screen("RankingList", [](int type) { RankingList::Show(type); });
const Screens::Is race("RaceRanking", [](int type) { RankingList::Show(type, 2); });

}  // namespace

void RankItemsMono::Show(const RoleFriend& player, int rank) {
  constexpr int Medals = 3;
  PlayerRow::Show(player);
  // Rank 3 takes sprite 2, the last medal; rank 4 is the first one written in digits.
  const bool medal = rank <= Medals;
  Rank->SetActive(!medal);
  RankImg->Object().SetActive(medal);
  if (medal)
    RankImg->SetSprite(rank - 1);
  else
    UIService::GetNumberSpriteName(rank, Rank, Colour::Bytes(187, 219, 230), {}, {}, true, {});
}

void RankingList::Show(int type, int stype) {
  // A window that is already open keeps its tab; the new type is ignored.
  if (Instance) return;
  Open("rank",
       [=](RankingList& window) {
         window.tp = type;
         window.stp = stype;
       },
       {.once = true});
}

void RankingList::OnStarted() {
  OpenAnimation();
  Slides(View->TheTopThreeTrf, {0, 150}, 0.6f, OutBack, OutBack);
  Slides(View->RightBg, {0, -100}, 0.6f, OutQuad, OutBack);
  View->mList->FlyIn(0.6f);
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->LookInfoBtn->BindClick([this] {
    const std::vector<Place>& places = rankings[tab].places;
    // selectIndex may point past the end, for example while a tab has no answer yet and its list
    // is empty; then nothing opens.
    if (static_cast<size_t>(selectIndex) < places.size())
      Screens::Open("PersonUI", places[static_cast<size_t>(selectIndex)].player.FriendID);
  });
  View->mList->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    const Place& place = rankings[tab].places[static_cast<size_t>(index)];
    RankItemsMono& row = *item->Get<RankItemsMono>();
    row.Show(place.player, place.rank);
    row.Select(index == selectIndex);
    row.UIItem().BindClick([this, index] { Choose(index); });
  });
  for (size_t i = 0; i < View->mPodium.size(); ++i) {
    SceneObject& place = View->mPodium[i]->Object();
    place.Find("Medal")->Get<Image>()->SetSprite(static_cast<int>(i));
    place.GetOrAdd<UIWrapper>()->BindClick([this, i] {
      View->mList->ScrollTo(0);
      // A podium place nobody holds is hidden by Fill, so a click finds a line and never hands -1
      // to Choose.
      Choose(LineOf(static_cast<int>(i) + 1));
    });
  }
  EffectRecoveryManager::ShowOn(View->TheTopThreeTrf, EffectRecoveryManager::GetEffectObject("Aim_Ranking"));
  View->mTabs->Object().SetActive(FunctionOpenData::IsEnoughToOpenFun(FunctionType::战阶));
  // Types count from 1 and tabs from 0: type 2 opens tab 1.
  View->mTabs->Open([this](int chosen) { ShowTab(chosen); }, tp - 1);
}

void RankingList::ShowTab(int chosen) {
  tab = chosen;
  // Draws before asking, so the rows of the previous tab do not stay on the screen while the
  // answer is under way.
  Fill();
  View->mList->setUpdateRectItem(0);
  if (rankings[tab].isKnown) return;
  View->mEmpty->GetOrAdd<EmptyList>()->Ask(
      [type = tab + 1, stype = stp](OnReply done) { ServerAPI::CommonRank(type, stype, done); },
      [this](const Json& reply) {
        // Known from now on even if the list turns out empty, so an empty ranking is not asked for
        // again.
        Ranking& ranking = rankings[tab] = {.isKnown = true};
        for (const Json& entry : ListUnder(reply, "list")) {
          const Place place{RoleFriend::FromJson(entry), entry["rank"].Int()};
          // The own entry is kept even without a rank. With rank 0 it fills only the own row, with
          // rank 7 it stands in the list as well.
          if (place.player.FriendID == Role::OwnId()) ranking.own = place;
          if (place.rank > 0) ranking.places.push_back(place);
        }
        Fill();
      });
}

void RankingList::Fill() {
  const Ranking& ranking = rankings[tab];
  View->mList->Init(static_cast<int>(ranking.places.size()));
  View->mOwn->Object().SetActive(ranking.own.has_value());
  if (ranking.own) View->mOwn->Show(ranking.own->player);
  // 0 stands both for no own entry and for an unranked one; MyNoRank below shows only for the
  // second.
  const int rank = ranking.own ? ranking.own->rank : 0;
  View->MyRank->SetActive(rank > 0);
  View->MyNoRank->SetActive(ranking.own && rank < 1);
  if (rank > 0) UIService::GetNumberSpriteName(rank, View->MyRank, {}, {}, {}, false, Colour::Bytes(127, 242, 238));
  for (size_t i = 0; i < View->mPodium.size(); ++i) {
    // The podium looks places up by rank and not by position, so it does not depend on the order
    // in which the entries came.
    const int line = LineOf(static_cast<int>(i) + 1);
    View->mPodium[i]->Object().SetActive(line >= 0);
    if (line < 0) continue;
    const RoleFriend& player = ranking.places[static_cast<size_t>(line)].player;
    View->mPodium[i]->Show(player);
    View->mPodium[i]->mGrade->Set(Format("Lv{}", player.baseinfo.level));
  }
  const bool isEmpty = ranking.places.empty();
  // Before the answer an empty list proves nothing, so the notice waits for isKnown.
  View->mEmpty->SetActive(isEmpty && ranking.isKnown);
  View->mChosen->SetActive(!isEmpty);
  if (!isEmpty) Choose(std::min(selectIndex, static_cast<int>(ranking.places.size()) - 1));
}

// If several players share a rank, the first of them in the list is taken.
int RankingList::LineOf(int rank) const {
  const std::vector<Place>& places = rankings[tab].places;
  const auto found = std::ranges::find(places, rank, &Place::rank);
  return found == places.end() ? -1 : static_cast<int>(found - places.begin());
}

void RankingList::Choose(int index) {
  // Stored before the list refreshes, since its rows compare themselves with it. The index must
  // lie within the current places, which are read below without a check.
  selectIndex = index;
  View->mList->Refresh();
  for (size_t i = 0; i < View->mPodium.size(); ++i) View->mPodium[i]->Select(LineOf(static_cast<int>(i) + 1) == index);
  ShowFigure(rankings[tab].places[static_cast<size_t>(index)].player);
}

void RankingList::ShowFigure(const RoleFriend& player) {
  View->mName->Set(Plain(player.baseinfo.name));
  // The order has to match that of mOutfit, and mOutfit must not hold more than these six, as both
  // are walked with one index.
  const int worn[] = {player.WeaponId, player.TireId,    player.ClothId,
                      player.ShoesId,  player.PendantId, player.FootEffId};
  for (size_t i = 0; i < View->mOutfit.size(); ++i) {
    const std::shared_ptr<Sprite> icon = ItemFacts::Icon(worn[i]);
    View->mOutfit[i]->SetShow(icon != nullptr);
    if (icon) (*View->mOutfit[i])["Icon"]->SetSprite(icon);
  }
  // Otherwise a model that loads slowly could arrive after a later choice and replace its figure.
  choice.Close();
  CharacterModel::Make(choice, CharacterLook::Of(player.baseinfo, player), [this](Ref<SceneObject> model) {
    if (!model) return;
    View->mFigure->Object().SetActive(true);
    View->mFigure->Show(model);
    model->SetLocalEuler({0, 165, 0});
  });
}
