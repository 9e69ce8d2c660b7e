/*
 * Shows three rankings that come in a single reply. OnStarted binds the rows, fills the lists with
 * nothing and asks for GetLdTop; the reply runs through Fill again, which sorts its rows by kind.
 * The row callback reads from rows, so Fill sets them before Init tells a list its length.
 */
#include "lobby/LdTopUI.h"

#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

namespace {
const RegisterComponent<LdTopListMono> list;
const RegisterComponent<LdTopUIMono> view;
const Screens::Is screen("LdTopUI", [](int) { LdTopUI::Show(); });
}  // namespace

void LdTopUI::Show() { Open("ldtop", {}, {.once = true}); }

void LdTopUI::OnStarted() {
  View->RootBack->BindClick([this] { CloseAnimation([this] { Close(); }); });
  for (size_t i = 0; i < View->lists.size(); ++i)
    View->lists[i]->Content->SetOnInitializeItem([this, i](const Ref<SceneObject>& node, int index) {
      const Json& row = rows[i][static_cast<size_t>(index)];
      UIWrapper& line = *node->GetOrAdd<UIWrapper>();
      line["rank"]->SetText(std::to_string(row["rank"].Int()));
      line["name"]->SetText(Plain(row["cn"].String()));
      line["num"]->SetText(std::to_string(row["num"].Int()));
    });
  // Until the reply comes, or if it fails, the lists are empty and each own rank reads as none.
  Fill({});
  GetTopInfo();
}

void LdTopUI::GetTopInfo() {
  FightLinkUtil::Send("GetLdTop", Json::Of({}), {*this, [this](const Reply& reply) {
                                                   if (reply) Fill(reply.json);
                                                 }});
}

void LdTopUI::Fill(const Json& reply) {
  constexpr const char* Own[] = {"oknr", "ofnr", "onr"};
  for (std::vector<Json>& each : rows) each.clear();
  // Kinds 1 to 3 go to rows 0 to 2 in the order received; a row of another kind is dropped.
  for (const Json& row : reply["arr"].Items())
    if (const int kind = row["tp"].Int(); kind >= 1 && kind <= 3) rows[kind - 1].push_back(row);
  for (size_t i = 0; i < View->lists.size(); ++i) {
    // A missing rank becomes -1 and, like 0, is shown as no rank.
    const int rank = reply[Own[i]].Int(-1);
    View->lists[i]->own->Set(rank > 0 ? Format("当前排名{}", rank) : "尚无排名");
    View->lists[i]->Content->Init(static_cast<int>(rows[i].size()));
  }
}
