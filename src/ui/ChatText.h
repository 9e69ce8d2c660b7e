// Chat with its pictures: "#7" shows the seventh one in the text's place. Stands beside a Text:
//
//   <text name="Msg" components="ChatText" bind="mMsg"/>
//   row.mMsg->Say(Plain(line.content));
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class ChatText : public Component {
 public:
  static constexpr bool AddedWhenBound = true;
  static constexpr int Pictures = 24;       // that players can choose from
  static constexpr size_t LongestName = 9;  // where the words count more than who says them
  // With "…" at its end when it has more letters.
  static std::string Short(std::string_view text, size_t most = LongestName);

  // The node gets as tall as the text. Tags count: what players wrote goes through Plain.
  void Say(std::string_view text);

 private:
  Ref<SceneObject> pictures;
};
