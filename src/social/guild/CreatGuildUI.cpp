/*
 * Runs the dialog that founds a guild and the one that changes how it takes people in; both hold
 * the same part for choosing the mode. Founding checks name and motto, has the price confirmed,
 * and then sends the request. Changing starts from the cached AuditMethod and writes the new one
 * back when the reply is handled.
 */
#include "social/guild/CreatGuildUI.h"

#include "data/GameCache.h"
#include "data/Guild.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/TishiSelectUI.h"

namespace {

const RegisterComponent<JoinModeMono> mode;
const RegisterComponent<CreatGuildUIMono> creation;
const RegisterComponent<ChangeApplyUIMono> change;

constexpr int Diamonds = 2;
constexpr const char* CreatPrize = "98";

}  // namespace

void JoinModeMono::OnStarted() {
  AtOnce->BindClick([this] { Choose(1); });
  Artificial->BindClick([this] { Choose(0); });
  // Passes on what mode holds instead of a fixed 1, so a mode chosen by the dialog before this
  // runs is kept.
  Choose(mode);
}

void JoinModeMono::Choose(int chosen) {
  mode = chosen;
  AtOnceSelect->SetActive(mode == 1);
  ArtificialSelect->SetActive(mode != 1);
}

void CreatGuildUI::Show() { Open("creatguild", {}, {.once = true}); }

void CreatGuildUI::OnStarted() {
  View->mPrize->Set(CreatPrize);
  View->OK->BindClick([this] { Confirm(); });
  View->Close->BindClick([this] { Close(); });
}

void CreatGuildUI::Confirm() {
  const std::string name = View->InputField1->text, motto = View->InputField2->text;
  if (name.empty()) return Msg::ShowMsgErr("请输入战队名称！");
  if (motto.empty()) return Msg::ShowMsgErr("请输入战队口号！");
  // Name, motto and mode are copied at the click on OK, so the request carries what was checked
  // above, even if the fields change while the question is open.
  const auto create = [name, motto, mode = View->mMode->Mode(), window = Ref(this)] {
    // The guild's news open its own window.
    ServerAPI::GuildOpCreateGuild(name, "", mode, motto,
                                  Says("创建成功！", {SocketLogic::Make(), [window](const Reply&) {
                                                        if (window) window->Close();
                                                      }}));
  };
  TishiSelectUI::ShopShow(Diamonds, View->mPrize->text, create, {},
                          Format("创建战队,名称为：<color=red>{}</color>", Plain(name)), "确定");
}

void ChangeApplyUI::Show() { Open("changeapply", {}, {.once = true}); }

void ChangeApplyUI::OnStarted() {
  View->mMode->Choose(GameCache::MyGuild->AuditMethod);
  View->Close->BindClick([this] { Close(); });
  View->OK->BindClick([this] {
    const int mode = View->mMode->Mode();
    // The mode is copied, so the cache gets the one that was sent, not one clicked before the
    // reply.
    ServerAPI::GuildOpChangeAuto(mode, Says("更改成功！", {*this, [this, mode](const Reply&) {
                                                             GameCache::MyGuild->AuditMethod = mode;
                                                             Close();
                                                           }}));
  });
}
