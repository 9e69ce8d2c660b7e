// The figures of those who are in a room or a team: who comes gets one, who changes is dressed anew, who leaves takes
// his along. Where they stand is the owner's matter.
#pragma once

#include <map>

#include "engine/scene/component.h"
#include "ui/CharacterModel.h"

class MemberFigures : public Tracked {
 public:
  struct Member {
    int id = 0;
    CharacterLook look;
  };
  using Place = std::function<void(size_t member, SceneObject& figure, bool isNew)>;

  void Show(const std::vector<Member>& members, const Place& place);
  ~MemberFigures() override { Show({}, {}); }

 private:
  std::map<int, Ref<SceneObject>> figures;
};
