// A page over the panel of red packets: who got what of one, or what the player got so far.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/CharacterModel.h"
#include "ui/UIWarpContent.h"
#include "ui/UIWrapper.h"

class RedPacketShares : public Component {
 public:
  struct Line {
    std::string name, num;
    bool best = false;
    std::optional<CharacterLook> look;
  };
  Ref<Image> mIcon;  // whose it is
  Ref<Text> mTitle, mMsg, mOwn, mEmpty;
  Ref<UIWarpContent> mList;
  Ref<UIWrapper> mClose;
  void Show(const std::string& title, const std::string& msg, const std::vector<Line>& lines,
            const std::string& own = {}, const CharacterLook& owner = CharacterLook::Own());
  FIELDS(mIcon, mTitle, mMsg, mOwn, mEmpty, mList, mClose)
};
