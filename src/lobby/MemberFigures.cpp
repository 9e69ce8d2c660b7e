/*
 * Matches the kept figures to a list of members by id: the figures of missing ids are destroyed
 * first, then each member's is made or dressed anew and handed to place.
 */
#include "lobby/MemberFigures.h"

#include "figures/CharacterFigure.h"
#include "figures/ClothesController.h"

void MemberFigures::Show(const std::vector<Member>& members, const Place& place) {
  std::erase_if(figures, [&](const auto& known) {
    if (std::ranges::find(members, known.first, &Member::id) != members.end()) return false;
    if (known.second) known.second->Destroy();
    return true;
  });
  for (size_t i = 0; i < members.size(); ++i) {
    const auto& [id, look] = members[i];
    Ref<SceneObject>& figure = figures[id];
    const bool isNew = !figure;
    if (isNew)
      CharacterModel::Make(*this, look, [&figure](Ref<SceneObject> made) { figure = made; });
    else
      CharacterFigure::ChangeEquip(*figure, look);
    // Without a figure at this point, the member isn't placed in this pass.
    if (!figure) continue;
    figure->Get<ClothesController>()->SetMHAType(HairAnimationType::备战房间);
    place(i, *figure, isNew);
  }
}
