// Tasks for friends who fight together, and who is close to whom.
#include "events/TaskPanel.h"

#include "core/GameCache.h"
#include "data/Role.h"
#include "ui/CharacterModel.h"
#include "ui/UITool.h"

namespace {

class PlayTogrtherFriendItemMono : public UIMonoBase {
 public:
  Ref<Image> mHead;
  Ref<Text> mName, mIntimacy;
  FIELDS_AFTER(UIMonoBase, mHead, mName, mIntimacy)
};
const RegisterComponent<PlayTogrtherFriendItemMono> row;

class ActivityPlayTogetherUIMono : public TaskPanelMono {
 public:
  Ref<UIWarpContent> mFriendContent;
  Ref<UIWrapper> mGotoFightBtn, mAlone;
  FIELDS_AFTER(TaskPanelMono, mFriendContent, mGotoFightBtn, mAlone)
};
const RegisterComponent<ActivityPlayTogetherUIMono> view;

// The base fills the tasks, and CreateItems then adds the list of friends, which Intimacies puts
// together from the player's friends and the event's record.
class ActivityPlayTogetherUI : public TaskPanel {
 protected:
  void CreateItems() override;

 private:
  // Friends and what the event counted with each, the closest first.
  std::vector<std::pair<int, int>> Intimacies() const;
};
const RegisterComponent<ActivityPlayTogetherUI> panel;

}  // namespace

std::vector<std::pair<int, int>> ActivityPlayTogetherUI::Intimacies() const {
  std::vector<std::pair<int, int>> list;
  // Friends start at 0, so those the event hasn't counted are listed too.
  for (const RoleFriend& person : GameCache::GameUserInfo->RoleFriends) list.emplace_back(person.FriendID, 0);
  const CommonActivityData* const record = Tasks().Record();
  // The record keeps its counts as JSON inside canDraw. A missing record or a text that doesn't
  // parse gives an empty Json, and the friends keep their 0. The string is named because the
  // pieces from Split point into it.
  const std::string counted = Json::Parse(record ? record->canDraw : "").value_or(Json())["friendIntimacy"].String();
  for (const std::string_view entry : Split(counted, ";")) {
    const auto fields = Split(entry, ",");
    if (fields.size() < 2) continue;
    const int id = ToInt(fields[0]);
    // Replaces the 0 from above, and an earlier count if an id comes twice. From "7,30;9,12"
    // friend 7 gets 30 and 9 gets 12. An id that is no friend is added as well.
    std::erase_if(list, [id](const auto& known) { return known.first == id; });
    list.emplace_back(id, ToInt(fields[1]));
  }
  // Stable, so equal counts keep the order in which they were added.
  std::ranges::stable_sort(list, std::greater(), [](const auto& entry) { return entry.second; });
  return list;
}

void ActivityPlayTogetherUI::CreateItems() {
  constexpr int ArenaFunction = 4;
  TaskPanel::CreateItems();
  ActivityPlayTogetherUIMono& shown = *View.As<ActivityPlayTogetherUIMono>();
  shown.mGotoFightBtn->BindClick([] { UITool::GetGotoByFunctionType(static_cast<FunctionType>(ArenaFunction)); });
  const auto list = Intimacies();
  shown.mAlone->SetShow(list.empty());
  shown.mFriendContent->SetOnInitializeItem([list](const Ref<SceneObject>& node, int index) {
    const auto& [id, intimacy] = list[static_cast<size_t>(index)];
    PlayTogrtherFriendItemMono& line = *node->Get<PlayTogrtherFriendItemMono>();
    // Null for a counted player who isn't among the friends. The row then shows the id as its name
    // and hides the head, and returns before the person is used.
    const RoleFriend* const person = GameCache::GameUserInfo->FindFriend(id);
    line.mName->Set(person ? Plain(person->baseinfo.name) : std::to_string(id));
    line.mIntimacy->Set(std::to_string(intimacy));
    line.mHead->Object().SetActive(person != nullptr);
    if (!person) return;
    UITool::DrawHead(line.mHead, CharacterLook::Of(person->baseinfo, *person));
  });
  shown.mFriendContent->Init(static_cast<int>(list.size()));
}
