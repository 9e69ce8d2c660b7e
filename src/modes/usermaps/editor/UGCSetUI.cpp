/*
 * Shows the settings of the map that the editor holds and writes them back to it. OnStarted copies
 * the map into the toggles; Take copies the toggles into the map, both on closing and on saving.
 * Save checks the name and asks before it replaces another map, then Keep takes the settings and
 * has the editor write the map. The editor must be open, as its map is used directly.
 */
#include "modes/usermaps/editor/UGCSetUI.h"

#include "engine/ui/widgets.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/editor/UGCOprMapUI.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"

static const RegisterComponent<UGCSetMono> registered;

// The position of a toggle gives its value: the three modes are 17, 18 and 19, so the last one is
// Single.
static constexpr int FirstMode = 17, Single = 19, Players[] = {1, 4, 8}, Sounds[] = {60057, 60040};

void UGCSetUI::Show() { Open("ugcset", {}, {.once = true}); }

void UGCSetUI::OnStarted() {
  const UserMap& map = UGCOprMapUI::Instance->edited.map;
  View->Name->Set(map.name);
  for (size_t i = 0; i < View->Modes.size(); ++i) View->Modes[i]->Set(map.type == FirstMode + static_cast<int>(i));
  for (size_t i = 0; i < View->Nums.size(); ++i) View->Nums[i]->Set(map.num == Players[i]);
  for (size_t i = 0; i < View->Environs.size(); ++i) View->Environs[i]->Set(map.environ == static_cast<int>(i) + 1);
  for (size_t i = 0; i < View->Musics.size(); ++i) View->Musics[i]->Set(map.music == Sounds[i]);
  View->Modes.back()->changed.Add(*this, [this](bool alone) {
    if (alone) View->Nums.front()->Set(true);
  });
  View->Save->BindClick([this] { Save(); });
  View->Exc->BindClick([] { UGCOprMapUI::Instance->Leave(); });
  View->Close->BindClick([this] {
    Take();
    Close();
  });
}

void UGCSetUI::Save() {
  if (!UGCOprMapUI::Instance) return;
  const std::string name(Trim(View->Name->text));
  if (name.empty()) return Msg::ShowMsgErr("请输入地图名称");
  if (!UserMap::IsName(name)) return Msg::ShowMsgErr("名称只能用汉字、字母和数字，最多十二个");
  // No question is needed for the map's own name or for one that no stored map has.
  if (name == UGCOprMapUI::Instance->before || !DeviceIO::Load(DeviceIO::Own, name)) return Keep(name);
  TishiSelectUI::Warn(
      Format("已经有一张叫“{}”的地图，要用这张替换它吗？", name),
      [window = Ref<UGCSetUI>(this), name] {
        if (window) window->Keep(name);
      },
      {}, "替换");
}

// Where no toggle of a group is on, the map keeps its value. Modes are read before player numbers,
// because Single forces the number to 1 whatever is chosen there.
void UGCSetUI::Take() {
  UserMap& map = UGCOprMapUI::Instance->edited.map;
  map.name = Trim(View->Name->text);
  for (size_t i = 0; i < View->Modes.size(); ++i)
    if (View->Modes[i]->on) map.type = FirstMode + static_cast<int>(i);
  for (size_t i = 0; i < View->Nums.size(); ++i)
    if (View->Nums[i]->on) map.num = map.type == Single ? 1 : Players[i];
  for (size_t i = 0; i < View->Environs.size(); ++i)
    if (View->Environs[i]->on) map.environ = static_cast<int>(i) + 1;
  for (size_t i = 0; i < View->Musics.size(); ++i)
    if (View->Musics[i]->on) map.music = Sounds[i];
}

void UGCSetUI::Keep(const std::string& name) {
  UGCOprMapUI& editor = *UGCOprMapUI::Instance;
  UserMap& map = editor.edited.map;
  Take();
  // Set after Take, which reads the field again: the map gets the name that was checked and agreed
  // to, trimmed, even if the text has changed meanwhile.
  map.name = name;
  if (!editor.Save()) return Msg::ShowMsgErr("保存失败");
  Msg::ShowMsgSucc("保存成功！");
  if (map.IsEndless()) TishiSelectUI::ShowOK("关卡里还没有怪物。放上怪物，才能试玩和分享。");
  Close();
}
