/*
 * Collects the nodes of the screens given to AddObjectInList into one numbered list, remembers
 * which were visible, and shows one alone or all as they were. The buttons choose the number by
 * way of the input field; a toggle switches fog before the main camera.
 */
#include "dev/TestFPSUI.h"

#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<TestFPSUI> registered;

void TestFPSUI::OnStarted() {
  Instance = this;
  Button222->clicked.Add(this, &TestFPSUI::Button222_Click);
  Button3333->clicked.Add(this, &TestFPSUI::Button3333_Click);
  ButtonLeft->clicked.Add(this, &TestFPSUI::Button);
  ImageToggle->changed.Add(this, &TestFPSUI::ShowFog);
}

void TestFPSUI::AddObjectInList(Ref<SceneObject> root) {
  if (std::ranges::find(roots, root) != roots.end()) return;
  roots.push_back(root);
  const std::vector<Ref<UIWrapper>> nodes = root->AllBelow<UIWrapper>();
  countText->Set(std::to_string(nodes.size()));
  // The first node is counted in the text but gets no number: 5 nodes add 4 parts, numbered on
  // from those of earlier screens.
  for (size_t i = 1; i < nodes.size(); ++i) parts.push_back({nodes[i], nodes[i]->IsShow()});
  ShowOnly(-1);
}

void TestFPSUI::Button222_Click() {
  if (const std::optional<int64_t> number = ParseInt(countInput->text)) ShowOnly(static_cast<int>(*number));
}

void TestFPSUI::Button3333_Click() {
  // After the last part comes -1, which restores everything, then 0 again: with 4 parts, 2, 3, -1,
  // 0.
  countInput->Set(std::to_string(shown + 1 < static_cast<int>(parts.size()) ? shown + 1 : -1));
  Button222_Click();
}

void TestFPSUI::Button() {
  constexpr float Away = -200;
  Vec3 place = LeftObject->LocalPosition();
  place.x = place.x == 0 ? Away : 0;
  LeftObject->SetLocalPosition(place);
}

void TestFPSUI::ShowOnly(int number) {
  // A number out of range leaves the view as it is.
  if (number < -1 || number >= static_cast<int>(parts.size())) return;
  shown = number;
  for (int i = 0; const auto& [node, wasShown] : parts) {
    if (node) node->Object().SetActive(number == -1 ? wasShown : i == number);
    ++i;
  }
}

void TestFPSUI::ShowFog(bool shown) {
  isShowImage = shown;
  // The fog is fetched at the first use and hung on the camera, so that it moves along.
  if (!fog) {
    fog = EffectRecoveryManager::GetEffectObject("SceneFog");
    if (!fog) return;
    fog->SetParent(Camera::Main()->Object(), Keep::Local);
    fog->SetLocalPosition({});
    fog->SetLocalEuler({});
    fog->SetLocalScale(1);
  }
  fog->SetActive(shown);
}
