#include "social/friends/RankFriendListUI.h"

#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/friends/OprInviteFriendUI.h"
#include "ui/EmptyList.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

namespace {
const RegisterComponent<RankFriendItem> row;
const RegisterComponent<RankFriendListUIMono> view;
const Screens::Is screen("RankFriendListUI", [](int) { RankFriendListUI::Show(); });
}  // namespace

void RankFriendListUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    const Friend one = friends[static_cast<size_t>(index)];
    RankFriendItem& row = *item->Get<RankFriendItem>();
    row.Show(one.player);
    row.state->Set(one.state == 1 ? "战斗中" : one.team ? "战队赛房间中" : "空闲中");
    row.UIItem().BindClick([one] { OprInviteFriendUI::Show(one.team, one.player.FriendID); });
  });
  View->mEmpty->GetOrAdd<EmptyList>()->Ask(
      [](OnReply done) { ServerAPI::FriendOPGetOnLineFriendList(done); },
      [this](const Json& reply) {
        friends.clear();
        for (const Json& entry : ListUnder(reply, "list"))
          friends.push_back({RoleFriend::FromJson(entry), entry["fs"].Int(), entry["team"].Int()});
        View->Content->Init(static_cast<int>(friends.size()));
        View->mEmpty->SetActive(friends.empty());
      });
}
