/*
 * Lets the player choose his first name or change the one he has; an empty name in the cached role
 * info means the first. A first name may be proposed by the server and is sent straight from
 * Confirm, while a change is asked about once more. When the server accepts, the cache is updated,
 * listeners are told, the window closes and the caller's done runs.
 */
#include "character/profile/ChangeNameUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

static const RegisterComponent<ChangeNameMono> registered;
static const Screens::Is screen("ChangeNameUI", [](int) { ChangeNameUI::Show(); });

void ChangeNameUI::Show(const std::string& proposal, std::function<void()> done) {
  Open("changename",
       [proposal, done = std::move(done)](ChangeNameUI& window) {
         window.proposal = proposal;
         window.done = done;
       },
       {.once = true});
}

void ChangeNameUI::OnStarted() {
  // Kept in a field because SendChangeName fills the cached name before it asks whether this was
  // the first one.
  isFirst = GameCache::GameUserInfo->roleInfo->name.empty();
  View->mTitle->Set(isFirst ? "给自己起个名字" : "修改名字");
  View->mClose->SetShow(!isFirst);
  View->mClose->BindClick([this] { Close(); });
  View->Change->SetShow(isFirst);
  View->Change->BindClick([this] { ProposeOne(); });
  View->OK->BindClick([this] { Confirm(); });
  View->InputName->Set(proposal);
  // A proposal handed over by the caller stands; on opening, the server is asked only without one.
  if (isFirst && proposal.empty()) ProposeOne();
}

void ChangeNameUI::ProposeOne() {
  ServerAPI::SendGuideStep(GuideStep::开始起名引导);
  ServerAPI::UserOP(Json::Of({{"tp", 2}}), {*this, [this](const Reply& reply) {
                                              if (!reply) return;
                                              View->InputName->Set(reply.json["nm"].String());
                                              if (!Mouse::Exists()) return;  // a keyboard would cover the screen
                                              View->InputName->EndEdit();
                                              View->InputName->Focus();  // whoever has a better one types it
                                            }});
}

void ChangeNameUI::Confirm() {
  const std::string name(Trim(View->InputName->text));
  if (name.empty()) return Msg::ShowMsgErr("名字不能为空！！");
  // The size counts bytes, not characters: in UTF-8 seven Chinese characters take 21 and pass,
  // eight take 24 and are refused.
  if (name.size() > LongestName) {
    Debuger::LogWarning("{}", name.size());
    return Msg::ShowMsgErr("名字太长！！");
  }
  if (isFirst) return SendChangeName(View->InputName->text);
  // The answer comes later, so the lambda holds a Ref and tests it instead of using a bare this.
  TishiSelectUI::Show(Format("是否确定修改名字为<color=red>{}</color>？", Plain(name)), [self = Ref(this)] {
    if (self) self->SendChangeName(self->View->InputName->text);
  });
}

void ChangeNameUI::SendChangeName(const std::string& name) {
  ServerAPI::SendGuideStep(GuideStep::开始起名引导);
  ServerAPI::UserOP(Json::Of({{"tp", 1}, {"nm", name}}),
                    {*this, [this, name](const Reply& reply) {
                       Debuger::Log("SendChangeName:{}", static_cast<bool>(reply));
                       if (!reply) return;
                       // The cache changes before the call below, so that listeners who look there
                       // find the new name.
                       GameCache::GameUserInfo->roleInfo->name = Trim(name);
                       GameDelegateMgr::CallRoleInfoChange();
                       if (isFirst) ZOBRSDKManager::Instance->SubGameData(SDKSubType::登录上报);
                       Close();
                       if (done) done();
                     }});
}
