#include "modes/usermaps/editor/UGCSetUI.h"

#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "modes/usermaps/editor/UGCOprMapUI.h"
#include "ui/Msg.h"

static const RegisterComponent<UGCSetMono> registered;

static constexpr int FirstMode = 17, Alone = 19, Players[] = {1, 4, 8}, Sounds[] = {60057, 60040};

void UGCSetUI::OnStarted() {
  const UserMap& map = UGCOprMapUI::Instance->edited.map;
  View->Name->Set(map.name);
  for (size_t i = 0; i < View->Modes.size(); ++i) View->Modes[i]->Set(map.type == FirstMode + static_cast<int>(i));
  for (size_t i = 0; i < View->Nums.size(); ++i) View->Nums[i]->Set(map.num == Players[i]);
  for (size_t i = 0; i < View->Environs.size(); ++i) View->Environs[i]->Set(map.environ == static_cast<int>(i) + 1);
  for (size_t i = 0; i < View->Musics.size(); ++i) View->Musics[i]->Set(map.music == Sounds[i]);
  View->Save->BindClick([this] { Save(); });
  View->Exc->BindClick([] { MapAction::EnterMain(LoadingType::退出战斗); });
  View->Close->BindClick([this] { Close(); });
}

void UGCSetUI::Save() {
  if (!UGCOprMapUI::Instance) return;
  UserMap& map = UGCOprMapUI::Instance->edited.map;
  const std::string name(Trim(View->Name->text));
  if (name.empty()) return Msg::ShowMsgErr("请输入地图名称");
  if (!UserMap::IsName(name)) return Msg::ShowMsgErr("名称只能用汉字、字母和数字，最多十二个");
  map.name = name;
  for (size_t i = 0; i < View->Modes.size(); ++i)
    if (View->Modes[i]->on) map.type = FirstMode + static_cast<int>(i);
  for (size_t i = 0; i < View->Nums.size(); ++i)
    if (View->Nums[i]->on) map.num = Players[i];
  if (map.type == Alone) map.num = 1;
  for (size_t i = 0; i < View->Environs.size(); ++i)
    if (View->Environs[i]->on) map.environ = static_cast<int>(i) + 1;
  for (size_t i = 0; i < View->Musics.size(); ++i)
    if (View->Musics[i]->on) map.music = Sounds[i];
  if (!UGCOprMapUI::Instance->Save()) return Msg::ShowMsgErr("保存失败");
  Msg::ShowMsgSucc("保存成功！");
  Close();
}
